CREATE TABLE cutting_usage_events (
  id TEXT PRIMARY KEY NOT NULL,
  kind TEXT NOT NULL CHECK (kind IN ('visit', 'calculate'))
);

CREATE TABLE cutting_usage_totals (
  id INTEGER PRIMARY KEY CHECK (id = 1),
  visitors INTEGER NOT NULL,
  calculations INTEGER NOT NULL
);
INSERT INTO cutting_usage_totals (id, visitors, calculations) VALUES (1, 0, 0);

-- An insert that is ignored fires no trigger, so an event counts once however often it is posted.
CREATE TRIGGER cutting_usage_count AFTER INSERT ON cutting_usage_events
BEGIN
  UPDATE cutting_usage_totals
  SET visitors = visitors + (NEW.kind = 'visit'), calculations = calculations + (NEW.kind = 'calculate')
  WHERE id = 1;
END;

-- Times are whole milliseconds since the epoch.

CREATE TABLE users (
  id TEXT PRIMARY KEY NOT NULL,
  email TEXT NOT NULL,
  display_name TEXT,
  created_at INTEGER NOT NULL,
  updated_at INTEGER NOT NULL
);
CREATE UNIQUE INDEX users_email_unique ON users (email);

-- Written by whoever grants rights. The library only reads it.
CREATE TABLE entitlements (
  user_id TEXT PRIMARY KEY NOT NULL REFERENCES users (id),
  status TEXT NOT NULL DEFAULT 'expired' CHECK (status IN ('active', 'read-only', 'expired')),
  cloud_library INTEGER NOT NULL DEFAULT 0 CHECK (cloud_library IN (0, 1)),
  max_versions INTEGER NOT NULL DEFAULT 100,
  read_only_until INTEGER,
  updated_at INTEGER NOT NULL
);

CREATE TABLE projects (
  id TEXT PRIMARY KEY NOT NULL,
  owner_id TEXT NOT NULL REFERENCES users (id),
  name TEXT NOT NULL,
  current_version INTEGER NOT NULL DEFAULT 0,
  schema_version TEXT NOT NULL,
  size_bytes INTEGER NOT NULL DEFAULT 0,
  created_at INTEGER NOT NULL,
  updated_at INTEGER NOT NULL,
  deleted_at INTEGER
);
CREATE UNIQUE INDEX projects_owner_id_unique ON projects (owner_id, id);

CREATE TABLE project_versions (
  id TEXT PRIMARY KEY NOT NULL,
  project_id TEXT NOT NULL REFERENCES projects (id),
  owner_id TEXT NOT NULL REFERENCES users (id),
  version INTEGER NOT NULL,
  object_key TEXT NOT NULL,
  content_hash TEXT NOT NULL,
  size_bytes INTEGER NOT NULL,
  created_at INTEGER NOT NULL
);
CREATE UNIQUE INDEX project_versions_number_unique ON project_versions (project_id, version);

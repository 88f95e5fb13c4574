namespace Server;

/// <summary>
/// The accounts can't be reached now: the disk is full, another host has locked the database, or the connection is
/// broken. Trying again later may work, but only with the same key, since the change may have been saved after all.
/// </summary>
sealed class StoreUnavailableException(Exception reason) : Exception("The accounts can't be reached just now.", reason);

namespace Server;

/// <summary>
/// The disk is full, another host doesn't let go of the database, or the line to it broke. Later it may go well. Who
/// asks again must use the same key: what broke at its very end may have been kept.
/// </summary>
sealed class StoreUnavailableException(Exception reason) : Exception("The accounts can't be reached just now.", reason);

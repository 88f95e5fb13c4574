namespace Server;

/// <summary>
/// The disk is full, or another host doesn't let go of the database. Nothing was changed, and later it may go well.
/// </summary>
sealed class StoreUnavailableException(Exception reason) : Exception("The accounts can't be reached just now.", reason);

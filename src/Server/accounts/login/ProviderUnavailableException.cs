namespace Server;

/// <summary>
/// Another provider, with which players sign in, doesn't tell its keys. Nothing was decided, and later it may go well.
/// </summary>
sealed class ProviderUnavailableException(string issuer, Exception reason)
    : Exception($"{issuer} can't be reached just now.", reason);

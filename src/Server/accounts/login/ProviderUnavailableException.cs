namespace Server;

/// <summary>
/// The keys of another login provider can't be fetched, so a proof can't be checked now. Trying again later may work.
/// </summary>
sealed class ProviderUnavailableException(string issuer, Exception reason)
    : Exception($"{issuer} can't be reached just now.", reason);

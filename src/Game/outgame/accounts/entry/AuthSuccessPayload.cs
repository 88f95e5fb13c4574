namespace OutGame.Auth;

/// <param name="IsNew">This sign-in has made the account.</param>
/// <param name="CloudApplied">The save on this device was replaced by the account's own.</param>
public readonly record struct AuthSuccessPayload(PlayerDataService.AuthRecord Record, bool IsNew, bool CloudApplied);

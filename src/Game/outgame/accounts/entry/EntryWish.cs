namespace OutGame.Auth;

/// <summary>Who wants to come into the game, and how <see cref="SignInFinalization"/> lets him in.</summary>
/// <param name="IsAuto">Nobody has pressed for it.</param>
public sealed record EntryWish(AuthResult Player, bool IsAuto)
{
    /// <summary>
    /// A guest gets his account while he plays already. Screens aren't told of that, and his save is the one on this
    /// device.
    /// </summary>
    public bool IsOfPlayingGuest { get; init; }

    /// <summary>The account's own save must be fetched, since this device has that of another one.</summary>
    public bool NeedsSaveOfServer { get; init; }

    /// <summary>The last step before the player is in. False keeps him out.</summary>
    public Func<Task<bool>>? BeforeSuccess { get; init; }
}

namespace Server;

/// <summary>General data about the account, apart from the game itself.</summary>
sealed class AccountProfile
{
    /// <summary>In milliseconds since 1970; 0 until the account is created.</summary>
    public long createdAt;
    public string releaseChannel = Profile.Players;

    /// <summary>Set by the operators of the server.</summary>
    public bool isDeveloper;
    public AccountStanding standing = new();

    /// <summary>The player's country as two capital letters; empty until the player has been asked.</summary>
    public string country = "";
    public bool isOldEnough;
}

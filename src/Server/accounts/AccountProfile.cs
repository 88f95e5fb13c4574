namespace Server;

/// <summary>The account's own data, whatever is played in it.</summary>
sealed class AccountProfile
{
    /// <summary>In milliseconds since 1970; 0 until the account is made.</summary>
    public long createdAt;
    public string releaseChannel = Profile.Players;

    /// <summary>Set by those who run the server.</summary>
    public bool isDeveloper;
    public AccountStanding standing = new();

    /// <summary>Two letters; empty while nobody has asked.</summary>
    public string country = "";
    public bool isOldEnough;
}

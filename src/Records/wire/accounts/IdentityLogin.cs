/// <summary>Asks where the player can sign in.</summary>
public sealed class IdentityBeginLoginRequest
{
    /// <summary>"google" or "apple".</summary>
    public string provider = "";

    /// <summary>A key of the device. Later, the proof counts only together with it.</summary>
    public string secret = "";
}

/// <summary>Where the player signs in, and the word that the proof must bring back.</summary>
public sealed class IdentityBeginLoginResponse
{
    /// <summary>How long the game waits for the proof. After that the page says that it is too late.</summary>
    public const int WaitSeconds = 90;

    public string issuer = "";
    public string clientId = "";
    public string nonce = "";
}

/// <summary>What a provider has proved of the player.</summary>
public sealed class IdentityLoginRequest
{
    public string provider = "";
    public string idToken = "";

    /// <summary>The key with which the device has asked.</summary>
    public string secret = "";

    /// <summary>The secret that opens the account from now on; empty when it stays the same.</summary>
    public string newSecret = "";

    /// <summary>
    /// The account that the login has to belong to. Empty for any; if it has none, a new one is made.
    /// </summary>
    public string uid = "";
}

/// <summary>The account of a login.</summary>
public sealed class IdentityLoginResponse
{
    public string uid = "";
    public string idToken = "";
    public int expiresInSeconds;

    /// <summary>Whether this very request has made the account.</summary>
    public bool isNewUser;

    /// <summary>In milliseconds since 1970; 0 where nobody knows.</summary>
    public long createdAt;

    public List<IdentityLinkedLogin> logins = [];
}

/// <summary>One of the logins of an account.</summary>
public sealed class IdentityLinkedLogin
{
    public string provider = "";

    /// <summary>The player's id at the provider. It never changes, and nobody else has it.</summary>
    public string userId = "";

    /// <summary>A name or an address by which the player recognises it. Empty where the provider tells none.</summary>
    public string name = "";
}

/// <summary>How an account signs in, and how it could.</summary>
public sealed class IdentityLoginsResponse
{
    public List<IdentityLinkedLogin> logins = [];
    public List<string> offeredProviders = [];
}

/// <summary>Whether an account was taken away that an attempt to sign in had made.</summary>
public sealed class IdentityForgetResponse
{
    public bool isForgotten;
}

/// <summary>Says what becomes of this device's save once the server has answered.</summary>
public enum PullDecision
{
    /// <summary>The save of another device is merged into the one of this device.</summary>
    Merge,

    /// <summary>The server has no save, but it knows how far the player came.</summary>
    TakeProgress,

    /// <summary>The account is empty, so a new game begins.</summary>
    BeginAnew,

    /// <summary>This device has the newest save.</summary>
    Keep,

    /// <summary>
    /// The server has another save, but the run that is in progress here, or has ended here, counts more.
    /// </summary>
    Skip,

    /// <summary>The save stays: it is the same player, who was a guest and has got a login.</summary>
    KeepLinked,

    /// <summary>The server can't be reached, and the save here is another player's. It stays for now.</summary>
    Wait,

    /// <summary>The player wants an account back that is empty.</summary>
    Refuse,
}

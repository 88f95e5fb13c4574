namespace OutGame.Auth;

/// <summary>Why the player comes into another account, or into the same one anew.</summary>
public enum AccountRestartFlow
{
    None = 0,
    RestoreExistingAccount = 1,
    SwapExistingAccount = 2,
    LinkAccount = 3,
    Logout = 4,
    DeleteReturn = 5,
}

/// <summary>How far a change of the account has come. This is for the log: the game decides nothing by it.</summary>
public enum AccountRestartStage
{
    Idle = 0,
    PreparingBoundary = 1,
    CredentialCommit = 2,
    ProbeTarget = 3,
    PersistTarget = 4,
    ArmRestoreCarryover = 5,
    PrepareCleanRestart = 6,
    ClearRuntime = 7,
    LoadBoot = 8,
    AutoRestoreVerifiedSession = 9,
    PullCloudRequired = 10,
    EnterGame = 11,
    Completed = 12,
    FailedRollback = 13,
}

public enum AccountRestartTerminal
{
    None = 0,
    Completed = 1,
    FailedRollback = 2,
}

/// <summary>Whether this start ends a change of the account.</summary>
public enum AccountRestartBootMode
{
    NormalBoot = 0,
    AccountTransitionBoot = 1,
}

/// <summary>A change of the account, as far as it is kept in memory.</summary>
sealed class AccountTransition
{
    /// <summary>None when no change is open.</summary>
    public AccountRestartFlow Flow { get; set; }

    /// <summary>The account to which the change leads; null while it isn't known.</summary>
    public string? Target { get; set; }

    public DateTimeOffset? Started { get; set; }

    /// <summary>Counts the sign-ins, so that one that ends late is told from the newest.</summary>
    public int Commit { get; set; }

    /// <summary>The save on this device belongs to another account, and the target's own has to be fetched.</summary>
    public bool NeedsSaveOfTarget { get; set; }

    /// <summary>Why nobody may be let into the game; null when all is well.</summary>
    public string? Broken { get; set; }

    // The rest is for the log alone.

    /// <summary>Counts the changes.</summary>
    public int Attempt { get; set; }

    public AccountRestartStage Stage { get; set; }

    /// <summary>How the last change has ended.</summary>
    public AccountRestartTerminal Terminal { get; set; }

    /// <summary>The account that is left; null when it isn't known.</summary>
    public string? From { get; set; }
}

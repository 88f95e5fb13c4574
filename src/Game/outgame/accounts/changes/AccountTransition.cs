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

/// <summary>How far he is.</summary>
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

/// <summary>The way from one account to another, as this program knows it.</summary>
sealed class AccountTransition
{
    /// <summary>How many there were.</summary>
    public int Attempt { get; set; }

    public AccountRestartFlow Flow { get; set; }
    public AccountRestartStage Stage { get; set; }
    public AccountRestartTerminal Terminal { get; set; }

    /// <summary>For the log.</summary>
    public string From { get; set; } = "<none>";

    /// <summary>Whose account it leads to; null while nobody knows.</summary>
    public string? Target { get; set; }

    public DateTimeOffset? Started { get; set; }

    /// <summary>Tells one sign-in from the next, also when it ends late.</summary>
    public int Commit { get; set; }

    public bool IsRestoreVerified { get; set; }

    /// <summary>He comes from another account, so the save of that one won't do.</summary>
    public bool NeedsSaveOfTarget { get; set; }

    /// <summary>Why nobody may get in; null when all is well.</summary>
    public string? Broken { get; set; }
}

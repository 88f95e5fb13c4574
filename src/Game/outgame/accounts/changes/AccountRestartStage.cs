namespace OutGame.Auth;

/// <summary>How far a change of the account has come.</summary>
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

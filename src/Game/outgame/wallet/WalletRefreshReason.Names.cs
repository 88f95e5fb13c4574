/// <summary>Why the purse is read from the server again.</summary>
public enum WalletRefreshReason
{
    BootPreload = 0,
    AccountChanged = 1,
    PostMutationReconcile = 2,
    PostFailedMutationReconcile = 3,
    UserManualRefresh = 4,
    ServerEventInvalidation = 5,
    DebugTool = 6,
    SatietyRegenExpired = 7,
}

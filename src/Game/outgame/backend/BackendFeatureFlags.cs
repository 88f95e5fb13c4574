using System.Runtime.CompilerServices;
using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// What the game leaves to the server. This release has decided each of them; a stored choice is kept for those that
/// come, and changes nothing.
/// </summary>
public static class BackendFeatureFlags
{
    public static bool UseFirebaseAuthBootstrap
    {
        get => true;
        set => Store(value);
    }
    public static bool UseStrictBootstrapFailClosed
    {
        get => true;
        set => Store(value);
    }
    public static bool UseGuestDeferredEntry
    {
        get => true;
        set => Store(value);
    }
    public static bool UseFirebaseOpsProfile
    {
        get => true;
        set => Store(value);
    }
    public static bool UseFirebaseSave
    {
        get => true;
        set => Store(value);
    }
    public static bool UseFirebaseWallet
    {
        get => true;
        set => Store(value);
    }
    public static bool UseFirebaseInventory
    {
        get => true;
        set => Store(value);
    }
    public static bool UseFirebaseCatalog
    {
        get => true;
        set => Store(value);
    }
    public static bool UseFirebaseMail
    {
        get => true;
        set => Store(value);
    }
    public static bool UseFirebaseNotice
    {
        get => true;
        set => Store(value);
    }
    public static bool UseFirebaseEquipment
    {
        get => true;
        set => Store(value);
    }
    public static bool UseFirebaseCharacters
    {
        get => true;
        set => Store(value);
    }
    public static bool UseFirebaseGacha
    {
        get => true;
        set => Store(value);
    }
    public static bool UseFirebaseBless
    {
        get => true;
        set => Store(value);
    }
    public static bool UseFirebaseKarma
    {
        get => true;
        set => Store(value);
    }
    public static bool UseFirebaseDaily
    {
        get => true;
        set => Store(value);
    }
    public static bool UseFirebaseQuest
    {
        get => true;
        set { }
    }
    public static bool UseFirebaseAchievement
    {
        get => true;
        set { }
    }
    public static bool UseFirebaseIap
    {
        get => true;
        set => Store(value);
    }
    public static bool UseFirebaseMembership
    {
        get => true;
        set => Store(value);
    }
    public static bool UseFirebasePass
    {
        get => true;
        set => Store(value);
    }
    public static bool UseLeaderboardRefreshOnly
    {
        get => true;
        set => Store(value);
    }
    public static bool UseNoticePreload
    {
        get => false;
        set => Store(value);
    }
    public static bool UseEventShellStatusCacheOnly
    {
        get => true;
        set => Store(value);
    }
    public static bool UseCatalogCacheFcmInvalidation
    {
        get => true;
        set => Store(value);
    }
    public static bool UseMailboxFcmStaleCache
    {
        get => true;
        set => Store(value);
    }
    public static bool IsRunSessionReportReady => IsServerCallReductionChannelResolved;
    public static bool UseEventShellDropClientBuffer
    {
        get => IsServerCallReductionChannelResolved;
        set => Store(value);
    }
    public static bool UseQuestProgressSettlementOnly
    {
        get => IsServerCallReductionChannelResolved;
        set => Store(value);
    }
    public static bool UseAchievementProgressSettlementOnly
    {
        get => IsServerCallReductionChannelResolved;
        set => Store(value);
    }
    public static bool UseBlessDiscoverySettlementOnly
    {
        get => IsServerCallReductionChannelResolved;
        set => Store(value);
    }
    public static bool UseRemoteCheckpointLifecycleOnly
    {
        get => IsServerCallReductionChannelResolved;
        set => Store(value);
    }
    public static bool UseWalletInventoryAuthoritySnapshotCache
    {
        get => true;
        set => Store(value);
    }
    public static bool AllowSaveWalletDependencyOverride
    {
        get => false;
        set => Store(value);
    }
    public static bool IsFirebaseSaveBackendActive => true;
    public static bool IsDevOverrideAllowed => false;
    public static bool UseAccountStatus
    {
        get => true;
        set => Store(value);
    }
    public static bool UseAccountDeletionGrace
    {
        get => true;
        set => Store(value);
    }
    public static bool UseAccountLinking
    {
        get => true;
        set => Store(value);
    }
    public static bool UseAccountRestoreLogin
    {
        get => true;
        set => Store(value);
    }
    public static bool UseGuestPurchaseWarning
    {
        get => false;
        set => Store(value);
    }
    public static bool UseGuestLinkPrompt
    {
        get => false;
        set => Store(value);
    }
    public static bool UseTermsKeySplit
    {
        get => true;
        set => Store(value);
    }
    public static bool UseRecommendedVersionGate
    {
        get => true;
        set => Store(value);
    }
    public static bool UseAgeGate
    {
        get => false;
        set => Store(value);
    }

    /// <summary>
    /// Once the server has told the account's channel, it hears of a run in one report and not in many small ones.
    /// </summary>
    static bool IsServerCallReductionChannelResolved => ReleaseChannelContext.IsLoaded;

    static void Store(bool value, [CallerMemberName] string name = "")
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetInt($"backend.{char.ToLowerInvariant(name[0])}{name[1..]}", value ? 1 : 0);
        store.Flush();
    }
}

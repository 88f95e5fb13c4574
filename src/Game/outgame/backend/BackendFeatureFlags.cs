using System.Runtime.CompilerServices;
using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// What the game leaves to the server. Each switch has a fixed value in this release: setting one only stores the
/// choice for later releases. This file holds the switches that the game reads.
/// </summary>
public static partial class BackendFeatureFlags
{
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
    public static bool UseCatalogCacheFcmInvalidation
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
    public static bool UseAgeGate
    {
        get => false;
        set => Store(value);
    }

    /// <summary>
    /// True once the server has told the account's release channel. From then on, the game sends what happens in a run
    /// in one report instead of many small calls.
    /// </summary>
    static bool IsServerCallReductionChannelResolved => ReleaseChannelContext.IsLoaded;

    static void Store(bool value, [CallerMemberName] string name = "")
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetInt($"backend.{char.ToLowerInvariant(name[0])}{name[1..]}", value ? 1 : 0);
        store.Flush();
    }
}

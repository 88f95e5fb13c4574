/*
 * Gives each switch a constant answer, whatever was set before. Most setters hand the value to
 * Store in the other half of the class, which writes 1 or 0 to the KeyValueStore under a key made
 * from the property's name and flushes at once. No getter looks at that store, so a switch set to
 * false still reads true. Renaming a property also changes the key it writes.
 */
namespace OutGame.Backend;

/// <summary>
/// Switches that nothing in the game reads any more, since there is only one way left to do these things. Their names
/// stay for other code that sets them. The ones for quests and achievements don't even store what is set.
/// </summary>
public static partial class BackendFeatureFlags
{
    /// <summary>
    /// Setting this to false writes 0 under "backend.useFirebaseAuthBootstrap": only the first
    /// letter of the name is lowered, and the rest stays as it is.
    /// </summary>
    public static bool UseFirebaseAuthBootstrap
    {
        get => true;
        // Store learns the property's name from the compiler, through CallerMemberName. A call
        // from a shared helper would write under the helper's name instead, so each setter must
        // call Store itself.
        set => Store(value);
    }
    public static bool UseStrictBootstrapFailClosed
    {
        get => true;
        set => Store(value);
    }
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
        // The empty body lets code that assigns the switch still compile. It leaves any value
        // already stored under this name as it is.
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
    /// <summary>
    /// Fixed at true from the start, unlike UseEventShellDropClientBuffer, which turns true only
    /// when the release channel is loaded.
    /// </summary>
    public static bool UseEventShellStatusCacheOnly
    {
        get => true;
        set => Store(value);
    }
    public static bool UseMailboxFcmStaleCache
    {
        get => true;
        set => Store(value);
    }
    public static bool UseWalletInventoryAuthoritySnapshotCache
    {
        get => true;
        set => Store(value);
    }
    /// <summary>
    /// The one switch with a setter here that reads false: setting it to true stores 1 and changes
    /// nothing for a reader.
    /// </summary>
    public static bool AllowSaveWalletDependencyOverride
    {
        get => false;
        set => Store(value);
    }
    /// <summary>
    /// Has no setter, so nothing is stored for it, and it doesn't follow UseFirebaseSave when that
    /// one is set.
    /// </summary>
    public static bool IsFirebaseSaveBackendActive => true;
    public static bool IsDevOverrideAllowed => false;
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
}

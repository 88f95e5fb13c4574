/*
 * Gives the words for the "action" field, which RtAllowlist checks against All. Callers use the
 * constants so that the text matches exactly; "Summon" with a capital would be coerced to
 * "unknown".
 */
namespace OutGame.Analytics;

/// <summary>What a player wants to do, or waits for.</summary>
public static class RtAction
{
    public const string AstraUpgrade = "astra_upgrade";
    public const string EquipUpgrade = "equip_upgrade";
    public const string Equip = "equip";
    public const string Unequip = "unequip";
    public const string CharacterBreakthrough = "character_breakthrough";
    public const string Summon = "summon";
    public const string SummonPickup = "summon_pickup";
    public const string DungeonEnter = "dungeon_enter";
    public const string CampaignEnter = "campaign_enter";
    public const string ChallengeEnter = "challenge_enter";
    public const string KeyContentEnter = "key_content_enter";
    public const string Login = "login";
    public const string AccountRestore = "account_restore";
    public const string CampLoad = "camp_load";
    public const string RunSettle = "run_settle";
    public const string AdShow = "ad_show";
    public const string RewardClaim = "reward_claim";

    /// <summary>
    /// A new constant has to be added here as well, or Coerce turns it into "unknown" with no
    /// warning. Changing a word also changes what readers of the events receive, so words already
    /// sent should stay as they are.
    /// </summary>
    public static IReadOnlyList<string> All { get; } =
    [
        AstraUpgrade,
        EquipUpgrade,
        Equip,
        Unequip,
        CharacterBreakthrough,
        Summon,
        SummonPickup,
        DungeonEnter,
        CampaignEnter,
        ChallengeEnter,
        KeyContentEnter,
        Login,
        AccountRestore,
        CampLoad,
        RunSettle,
        AdShow,
        RewardClaim,
    ];
}

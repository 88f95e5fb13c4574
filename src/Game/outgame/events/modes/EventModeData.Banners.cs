/*
 * Describes one mode's window by public fields alone; a new entry starts enabled, with keyCost 1,
 * satietyCost 10 and no name or picture.
 */
using Engine;

public static partial class EventModeData
{
    /// <summary>One mode, as the list shows it.</summary>
    public sealed class ModeBannerEntry
    {
        public GameModeType mode;
        public string? displayName;
        public Picture? bannerSprite;
        public int unlockRequireStage;
        public bool isRewardLevel = true;
        public ResourceCostType costType;
        public int keyCost = 1;
        public int satietyCost = 10;
        public bool isEnabled = true;
    }
}

using Engine;

public static partial class EventModeData
{
    /// <summary>One mode, as the list shows it.</summary>
    public sealed class ModeBannerEntry
    {
        public GameModeType mode;
        public int unlockRequireStage;
        public ResourceCostType costType;
        public int keyCost = 1;
        public int satietyCost = 10;

        // Nothing reads these: the banner in the list has its own.
        public string? displayName;
        public Picture? bannerSprite;
        public bool isRewardLevel = true;
        public bool isEnabled = true;
    }
}

using Engine;

public static partial class EventModeData
{
    /// <summary>A way into a mode, and what it costs.</summary>
    public sealed class ModeBannerEntry
    {
        public GameModeType mode;

        /// <summary>Only reports tell it. <see cref="ModeUnlocks"/> knows what is open.</summary>
        public int unlockRequireStage;
        public ResourceCostType costType;
        public int keyCost = 1;
        public int satietyCost = 10;

        // Nothing reads these: the banner in the list has its own.
        public string? displayName;
        public Picture? bannerSprite;
        public bool isRewardLevel = true;
        public bool isEnabled = true;

        /// <summary>An entry at the mode's own price.</summary>
        internal static ModeBannerEntry Of(GameModeType mode)
        {
            ModeCost cost = GetCostForMode(mode);
            return new()
            {
                mode = mode,
                unlockRequireStage = ModeUnlocks.StageFor(mode),
                costType = cost.costType,
                keyCost = cost.keyCost,
                satietyCost = cost.satietyCost,
            };
        }
    }
}

public partial class StageManager
{
    /// <summary>Which rooms the ordinary floors of a stage are.</summary>
    public sealed class LinearStageRoomRules
    {
        public RoomType combatRoom = RoomType.CombatNoSecret;
        public RoomType combatWithSecretRoom = RoomType.CombatWithSecret;
        public float secretCombatChance = 0.5f;

        public static LinearStageRoomRules CreateDefault() => new();

        public LinearStageRoomRules Clone() => (LinearStageRoomRules)MemberwiseClone();
    }

    /// <summary>A stage of ordinary floors with a boss at its end.</summary>
    public sealed class LinearStageDefinition
    {
        /// <summary>A fight and a boss.</summary>
        internal const int FewestFloors = 2;

        public StageType stageType = StageType.Prison;
        public int defaultFloorCount = 30;
        public int minFloorCount = 30;
        public int maxFloorCount = 30;

        /// <summary>
        /// A stage to be played has them. If there are none, <see cref="CloneWithFallbacks"/> fills them in.
        /// </summary>
        public LinearStageRoomRules? roomRules = LinearStageRoomRules.CreateDefault();

        /// <summary>Draws a number only when there is a choice.</summary>
        public int ResolveFloorCount(IChance? random)
        {
            int least = Math.Max(minFloorCount, FewestFloors);
            return random is not null && least < maxFloorCount ? random.Next(least, maxFloorCount + 1) : least;
        }

        public LinearStageDefinition CloneWithFallbacks(int fallbackFloorCount, LinearStageRoomRules? fallbackRules)
        {
            int least = Math.Max(minFloorCount, FewestFloors);
            return new()
            {
                stageType = stageType,
                defaultFloorCount =
                    defaultFloorCount >= FewestFloors ? defaultFloorCount : Math.Max(fallbackFloorCount, FewestFloors),
                minFloorCount = least,
                maxFloorCount = Math.Max(maxFloorCount, least),
                roomRules = (roomRules ?? fallbackRules ?? LinearStageRoomRules.CreateDefault()).Clone(),
            };
        }
    }
}

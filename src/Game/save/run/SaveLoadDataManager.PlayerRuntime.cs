public partial class SaveLoadDataManager
{
    /// <summary>The hero of the run as he is.</summary>
    public sealed class PlayerRuntime
    {
        public int hp;
        public int shield;
        public int energy;

        /// <summary>Lost to a smaller maximum, and given back when it grows again.</summary>
        public int bingoClampedHp;
        public PlayerType playerType;

        /// <summary>The hero lies dead, and whether it comes back isn't decided.</summary>
        public bool isDefeated;
        public bool isReviveUsed;

        /// <summary>So is the one that some heroes have by themselves.</summary>
        public bool isPassiveReviveUsed;
    }
}

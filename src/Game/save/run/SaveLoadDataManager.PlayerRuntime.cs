public partial class SaveLoadDataManager
{
    /// <summary>The hero of the run as he is.</summary>
    public sealed class PlayerRuntime
    {
        public int hp;
        public int shield;
        public int energy;

        /// <summary>
        /// Health that was lost to a smaller maximum. The hero gets it back when the maximum grows again.
        /// </summary>
        public int bingoClampedHp;
        public PlayerType playerType;

        /// <summary>The hero lies dead, and it isn't decided yet whether he is revived.</summary>
        public bool isDefeated;
        public bool isReviveUsed;

        /// <summary>Whether the hero's own revival is used, which only some heroes have.</summary>
        public bool isPassiveReviveUsed;

        /// <summary>
        /// He was hurt in this run, or has felled its boss: no boss counts as felled unhurt any more.
        /// </summary>
        public bool isUnhurtOver;

        /// <summary>How much his revivals have raised his attack, as a fraction: 0.1 is a tenth more.</summary>
        public float revivalAttack;

        /// <summary>Forgets what counts within one run only.</summary>
        public void ForgetRun()
        {
            isDefeated = false;
            isReviveUsed = false;
            isPassiveReviveUsed = false;
            isUnhurtOver = false;
            revivalAttack = 0;
        }
    }
}

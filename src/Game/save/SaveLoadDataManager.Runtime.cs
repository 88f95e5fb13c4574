/// <summary>The run in progress as it is played. It is copied into the save from time to time.</summary>
public partial class SaveLoadDataManager
{
    public RunRuntime? Runtime { get; private set; }

    public RunRuntime EnsureRuntime() => Runtime ??= new();

    public PlayerRuntime? GetPlayerRuntime(PlayerIndex index) => Runtime?.player1;

    public sealed partial class RunRuntime
    {
        public PlayerRuntime player1 = new();
        /// <summary>Not yet part of the lifetime total.</summary>
        public int playSeconds;
    }

    public sealed class PlayerRuntime
    {
        public int hp;
        public int shield;
        public int energy;
        /// <summary>Lost to a smaller maximum, and given back when it grows again.</summary>
        public int bingoClampedHp;
        public PlayerType playerType;
    }
}

/// <summary>What a changed maximum does to the health that is left.</summary>
public partial class HealthSystem
{
    /// <summary>Health that a lowered maximum has cut off, and that may come back.</summary>
    public int BingoClampedHp { get; private set; }

    /// <summary>While the health rises: how much of it comes back and is no healing.</summary>
    public int BingoClampRestorationInProgress { get; private set; }

    /// <summary>From the maximum to the most that it may have now.</summary>
    public void RegisterCurrentHpCap(Func<int, int> cap) { }
    public void UnregisterCurrentHpCap(Func<int, int> cap) { }

    /// <summary>The maximum of now is no growth.</summary>
    public void SyncMaxHpBaseline() { }
}

using Engine;

/// <summary>All that is kept of a player.</summary>
public partial class SaveLoadDataManager
{
    public static SaveLoadDataManager? Instance => Game.Find<SaveLoadDataManager>();

    /// <summary>What stays on this device.</summary>
    public LocalData? Local { get; set; }
}

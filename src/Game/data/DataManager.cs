using Engine;

/// <summary>The catalogs of the game.</summary>
public partial class DataManager
{
    public static DataManager? Instance => Game.Find<DataManager>();

    public HeroDictionaryDatabase? HeroDictionaryDB { get; set; }
}

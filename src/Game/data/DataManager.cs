using Engine;

/// <summary>The catalogs of the game.</summary>
public partial class DataManager : Singleton<DataManager>
{
    public HeroDictionaryDatabase? HeroDictionaryDB { get; set; }
}

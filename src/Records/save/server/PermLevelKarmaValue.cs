/// <summary>The level of one stat that the karma shop has raised for good.</summary>
public sealed class PermLevelKarmaValue
{
    public string? id;
    public KarmaShopStatType type;
    public int level;
}

/// <summary>Something bought in the karma shop that the next run starts with.</summary>
public sealed class OneRunGrantSave
{
    public string? grantId;
    public KarmaShopConsumableType type;
    public int quantity;
}

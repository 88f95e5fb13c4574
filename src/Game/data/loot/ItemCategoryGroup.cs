/// <summary>All items of one category, in the order in which they are searched.</summary>
public sealed class ItemCategoryGroup
{
    public required ItemCategory category;
    public List<Item> items = [];
}

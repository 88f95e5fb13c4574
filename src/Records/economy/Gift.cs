/// <summary>Something that the server gives.</summary>
public sealed class Gift
{
    public ItemIDType item;
    public int count = 1;
}

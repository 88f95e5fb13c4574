/// <summary>Something that the server gives.</summary>
public sealed class Gift : IChecked
{
    public ItemIDType item;
    public int count = 1;

    public void Check(ContentCheck check)
    {
        // An item that was left out is still the default 0, and fails here.
        check.That(item != 0, item);
        check.That(count > 0, count);
    }
}

using Engine;

/// <summary>What a line of a list shows.</summary>
public sealed class RowContent : Component
{
    public required Image picture;
    public required Text title,
        below;

    /// <summary>For rows that stand in a file.</summary>
    public Picture? icon;

    protected override void Created()
    {
        if (icon is not null)
            picture.picture = icon;
    }
}

using Engine;

/// <summary>What a line of a list shows.</summary>
public sealed class RowContent : Component
{
    public required Image picture;
    public required Text title,
        below;

    /// <summary>For rows that stand in a file.</summary>
    public Picture? icon;

    public TextRecord? more;

    protected override void Created()
    {
        if (icon is not null)
            picture.picture = icon;
        if (more is not null)
            below.Show(more.Name);
    }
}

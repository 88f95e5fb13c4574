using Engine;

/// <summary>Keeps the drawings of a thing at the depth of the row on which it stands.</summary>
public sealed class OnRow : Component
{
    public int kind = 8;

    protected override void Enabled() => Refresh();

    public void Refresh()
    {
        foreach (SceneObject child in Object.Children)
            if (child.Get<Drawn>() is { } drawn) drawn.order = Rows.Order(Object.Position.Y, kind);
        if (Object.Get<Drawn>() is { } own) own.order = Rows.Order(Object.Position.Y, kind);
    }
}

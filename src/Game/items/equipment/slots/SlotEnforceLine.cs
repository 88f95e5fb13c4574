using Engine;

/// <summary>A stat of a piece in its slot, now and after a raise.</summary>
public sealed class SlotEnforceLine : Component
{
    public required Text label,
        before,
        after;
    public required SceneObject arrow;

    /// <summary>For a slot without a piece, or a piece without another stat.</summary>
    public void ShowNone()
    {
        label.Value = before.Value = after.Value = "-";
        arrow.IsOn = Object.IsOn = false;
    }

    public void Show(Func<string> name, (string Now, string Next) values)
    {
        label.WriteBy(name);
        (before.Value, after.Value) = values;
        arrow.IsOn = Object.IsOn = true;
    }
}

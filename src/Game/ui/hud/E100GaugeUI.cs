using Engine;

/// <summary>One pip for each whole unit of current.</summary>
public sealed class E100GaugeUI : Component
{
    /// <summary>From left to right.</summary>
    public List<SceneObject> pieces = [];

    public void SetGauge(float currentElectric)
    {
        for (int i = 0; i < pieces.Count; i++)
            pieces[i].IsOn = float.IsFinite(currentElectric) && i < MathF.Floor(currentElectric);
    }

    protected override void Created()
    {
        if (pieces.Count > 0 || (Object.Find("Frame/Layout") ?? Object.Find("Layout")) is not { } layout)
            return;
        pieces.AddRange(layout.Children.Where(child => child.Name.StartsWith("Piece", StringComparison.Ordinal)));
    }
}

using Engine;

/// <summary>One pip for each whole unit of current.</summary>
public sealed class E100GaugeUI : Component
{
    /// <summary>From left to right.</summary>
    public List<SceneObject> pieces = [];

    /// <summary>Holds the pips.</summary>
    public required SceneObject layout;

    public void SetGauge(float currentElectric)
    {
        for (int i = 0; i < pieces.Count; i++)
            pieces[i].IsOn = i < MathF.Floor(currentElectric);
    }

    protected override void Created() => pieces.AddRange(layout.Children);
}

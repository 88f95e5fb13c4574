using Engine;

/// <summary>Name, life and clock of a boss, across the whole width. He moves <see cref="life"/>; what he lost follows by itself.</summary>
public sealed class BossBar : Component
{
    /// <summary>Parts of the bar in a second, so that a heavy blow is seen as one.</summary>
    const float DrainSpeed = 0.6f, DrainDelaySeconds = 0.25f;

    /// <summary>From 0 to 1.</summary>
    public required Slider life, lost;
    public required Text bossName, time;
    public required Box clock;
    public FigureImage? portrait;

    double _drainsFrom;

    public void ShowName(TextRecord? name)
    {
        if (name is null) bossName.Value = "";
        else bossName.Show(name.Name);
    }

    protected override void Enabled() => lost.Set(life.value);

    protected override void Update()
    {
        clock.Object.IsOn = time.Value.Length > 0;
        if (lost.value == life.value) _drainsFrom = Clock.Time + DrainDelaySeconds;
        else if (lost.value < life.value) lost.Set(life.value);
        else if (Clock.IsOver(_drainsFrom)) lost.Set(Math.Max(life.value, lost.value - DrainSpeed * Clock.Delta));
    }
}

/// <summary>A hero with something of its own to show below its life, such as current or a gun that warms up.</summary>
public interface IGaugedHero
{
    /// <summary>Switches its gauge on, fills it, and keeps it so from now on.</summary>
    void ShowGauge(BattlePanelController panel);

    /// <summary>The panel hides the gauge itself.</summary>
    void LeaveGauge(BattlePanelController panel);
}

/// <summary>A hero with something of its own to show below its life, such as current or a gun that warms up.</summary>
public interface IGaugedHero
{
    /// <summary>Switches the hero's gauge on, and keeps it up to date from now on.</summary>
    void ShowGauge(BattlePanelController panel);

    /// <summary>Stops updating the gauge, which the panel hides itself.</summary>
    void LeaveGauge(BattlePanelController panel);
}

using Engine;

/// <summary>
/// Ends an effect softly: no new particles come, and it goes back to the pool when the last ones have had time to fade.
/// </summary>
public sealed class DiesAway : Component
{
    readonly List<Particles> _clouds = [];
    double _end = double.MaxValue;

    public static void Begin(SceneObject thing, float seconds) =>
        (thing.Get<DiesAway>() ?? thing.Add<DiesAway>()).Begin(seconds);

    protected override void Update()
    {
        if (Clock.IsOver(_end))
            Pool.Return(Object);
    }

    protected override void Disabled() => _end = double.MaxValue;

    void Begin(float seconds)
    {
        _end = Clock.Time + seconds;
        Object.GetAllInChildren(_clouds, alsoInactive: true);
        foreach (Particles cloud in _clouds)
            cloud.Stop();
        _clouds.Clear();
    }
}

using Engine;

/// <summary>
/// Shows the souls that circle around a hero, as many as it has. They are the children of this object.
/// </summary>
public sealed class SoulCircle : Component
{
    public float orbitRadius = 1.5f;

    /// <summary>In degrees per second.</summary>
    public float orbitSpeed = 100;

    readonly List<SceneObject> _souls = [];
    int _shown;
    float _angle;

    /// <param name="strengths">Of each soul; stronger ones are drawn larger.</param>
    public void Show(List<float> strengths)
    {
        if (_souls.Count == 0)
            _souls.AddRange(Object.Children);
        _shown = Math.Min(strengths.Count, _souls.Count);
        for (int i = 0; i < _souls.Count; i++)
        {
            _souls[i].IsOn = i < _shown;
            if (i < _shown)
                _souls[i].LocalScale = new(SummonKarmaPerformance.GetVisualScaleMultiplier(strengths[i]));
        }
        Place();
    }

    protected override void Update()
    {
        if (_shown == 0)
            return;
        _angle = (_angle + orbitSpeed * Clock.Delta) % 360;
        Place();
    }

    void Place()
    {
        for (int i = 0; i < _shown; i++)
            _souls[i].LocalPosition = orbitRadius * Angles.WayOf(_angle + 360f / _shown * i);
    }
}

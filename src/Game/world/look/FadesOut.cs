using Engine;

/// <summary>
/// Fades a thing out, with everything below it. When it comes back from the pool, it can be seen again.
/// </summary>
public sealed class FadesOut : Component
{
    public required float seconds;

    readonly List<Sprite> _sprites = [];
    float[] _alphas = [];
    double _begin;

    protected override void Created()
    {
        Object.GetAllInChildren(_sprites, alsoInactive: true);
        _alphas = [.. _sprites.Select(sprite => sprite.tint.A)];
    }

    protected override void Enabled()
    {
        _begin = Clock.Time;
        Show(1);
    }

    protected override void Update()
    {
        float part = Math.Min(1, (float)(Clock.Time - _begin) / seconds);
        Show(1 - part * part);
    }

    void Show(float strength)
    {
        for (int i = 0; i < _sprites.Count; i++)
            _sprites[i].tint = _sprites[i].tint.WithAlpha(_alphas[i] * strength);
    }
}

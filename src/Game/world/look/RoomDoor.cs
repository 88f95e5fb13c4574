using Engine;

/// <summary>The gate over a way out. It opens with that way, and its light runs towards the hero.</summary>
public sealed class RoomDoor : Component
{
    const float LightSeconds = 0.8f;

    public required Sprite sprite;
    public required SceneObject light,
        beam;

    Picture? _closed,
        _open;
    Portal? _way;
    bool _isOpen;

    /// <summary>A door that leads nowhere stays closed.</summary>
    public void Lead(Picture closed, Picture open, Portal? way)
    {
        _closed = closed;
        _open = open;
        _way = way;
        Show(false);
    }

    protected override void Update()
    {
        if (_way is { IsAlive: true } way && way.IsOpen != _isOpen)
            Show(way.IsOpen);
    }

    /// <summary>A hero who comes back sees the door as it is, not as it opens.</summary>
    protected override void Disabled()
    {
        Game.Tweens.Kill(beam);
        beam.LocalScale = new(1, 1);
    }

    void Show(bool isOpen)
    {
        _isOpen = isOpen;
        sprite.picture = isOpen ? _open : _closed;
        light.IsOn = isOpen;
        if (!isOpen)
            return;
        beam.LocalScale = new(0.6f, 0);
        beam.ScaleTo(1, LightSeconds).With(Ease.OutCubic);
    }
}

using Engine;

/// <summary>
/// The picture of a door above a way out. It opens together with that way, and light falls out of it.
/// </summary>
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

    /// <summary>Sets its pictures and the portal with which it opens. Without a portal it stays closed.</summary>
    public void Lead(Picture closed, Picture open, Portal? way)
    {
        _closed = closed;
        _open = open;
        _way = way;
        Show(false);
    }

    protected override void Update()
    {
        if (_way is { } way && way.IsOpen != _isOpen)
            Show(way.IsOpen);
    }

    /// <summary>When the hero comes back, the door is simply open, and doesn't open before his eyes.</summary>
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

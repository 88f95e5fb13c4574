using Engine;

/// <summary>Its old self in pale, clear light, so that nobody takes it for a foe.</summary>
public sealed class DiscipleLook : Component
{
    const float Grey = 0.85f;
    static readonly Color _light = new(0.72f, 1, 1, 0.62f);

    Sprite? _body;
    Color _dye;
    float _grey;

    public void Begin(Enemy enemy)
    {
        if (enemy.Renderer is not { } body || _body is not null) return;
        (_body, _dye, _grey) = (body, body.dye, body.grey);
        (body.dye, body.grey) = (_light, Grey);
    }

    protected override void Disabled()
    {
        if (_body is not null) (_body.dye, _body.grey) = (_dye, _grey);
        _body = null;
    }
}

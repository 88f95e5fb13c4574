using Engine;

/// <summary>Shows a disciple in pale, bright colours, so that nobody takes it for an enemy.</summary>
public sealed class DiscipleLook : Component
{
    const float Grey = 1,
        Brightness = 0.5f,
        Density = 0.7f;
    static readonly Color _light = new(0.78f, 1, 1);

    /// <summary>Null once the pool has given the body to an ordinary enemy.</summary>
    Sprite? _body;
    Color _dye;
    float _grey;

    public void Begin(Enemy enemy)
    {
        _body = enemy.Renderer;
        _dye = _body.dye;
        _grey = _body.grey;
        (_body.dye, _body.grey) = (Color.White.WithAlpha(Density), Grey);
    }

    // Blows and conditions change these for a moment, so they are set in each step.
    protected override void LateUpdate()
    {
        if (_body is not null)
        {
            _body.flash = Brightness;
            _body.flashColor = _light;
            _body.outlineWidth = 0;
        }
    }

    protected override void Disabled()
    {
        if (_body is not null)
        {
            _body.dye = _dye;
            _body.grey = _grey;
            _body.flash = 0;
        }
        _body = null;
    }
}

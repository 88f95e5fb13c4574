using System.Numerics;
using Engine;

/// <summary>
/// The player's hearts over a song. They shake and flash when one is lost, and the edge of the window turns red.
/// </summary>
public sealed class SongHearts : Component
{
    const double HurtSeconds = 0.4;
    const float MostTurn = 15,
        ShakeSeconds = 0.4f,
        FlashSeconds = 0.5f,
        ShakeCells = 0.1f;

    /// <summary>One heart. There are as many copies of it as the settings say.</summary>
    public required Template heart;
    public required Image damage;
    public float spacing = 98;

    readonly List<Image> _hearts = [];
    Routine? _flash;
    double _hurtAt = double.NegativeInfinity;
    int? _shown;

    /// <param name="halves">The half hearts that the player has left.</param>
    public void Show(MoonCollectSettings settings, int halves)
    {
        while (_hearts.Count < settings.hearts)
            Hang();
        if (halves < _shown)
            Hurt();
        if (_shown != halves)
        {
            _shown = halves;
            for (int i = 0; i < _hearts.Count; i++)
                _hearts[i].picture = (halves - i * 2) switch
                {
                    >= 2 => settings.heartFull,
                    1 => settings.heartHalf,
                    _ => settings.heartEmpty,
                };
        }
        Animate();
    }

    /// <summary>Begins the next song, in which the hero hasn't been hurt yet.</summary>
    public void Reset()
    {
        _flash?.Stop();
        _shown = null;
        _hurtAt = double.NegativeInfinity;
        damage.tint = damage.tint.WithAlpha(0);
    }

    protected override void Disabled() => Reset();

    void Hang()
    {
        SceneObject made = heart.Copy(Object);
        Box box = made.Need<Box>();
        box.at = box.at with { Offset = box.at.Offset + new Vector2(spacing * _hearts.Count, 0) };
        _hearts.Add(made.Need<Image>());
    }

    void Hurt()
    {
        _hurtAt = Clock.RealTime;
        CameraController.Instance.ShakeCamera(ShakeSeconds, ShakeCells);
        _flash?.Stop();
        _flash = Run(
            HudHitFlash.CoFade(
                damage,
                HudHitFlash.DamageRgb,
                HudHitFlash.DefaultPeakAlpha,
                FixedCanvasManager.InstanceOrNone?.HitEffectDuration ?? FlashSeconds
            )
        );
    }

    void Animate()
    {
        double part = (Clock.RealTime - _hurtAt) / HurtSeconds;
        bool isHurt = part is >= 0 and < 1;
        float turn = isHurt ? (float)((1 - part) * MostTurn * Math.Sin(12 * Math.PI * part)) : 0,
            flash = isHurt ? (float)((1 - part) * Math.Pow(Math.Cos(3 * Math.PI * part), 2)) : 0;
        foreach (Image image in _hearts)
        {
            image.Object.LocalAngle = turn;
            image.flash = flash;
        }
    }
}

using System.Numerics;
using Engine;

/// <summary>
/// The way to the chest of the daily quests. The hero stands on the stone of the last claimed quest, and hops on when
/// another one is claimed.
/// </summary>
/// <param name="stops">Where he stands on the slider, by the number of claimed quests.</param>
sealed class ChestWay(Slider slider, Box hero, float[] stops)
{
    public const float HopSeconds = 0.4f;
    const float HopHeight = 90;

    /// <summary>When and from where the hero hops. Null while he rests.</summary>
    (double Since, float From)? _hop;

    /// <summary>The number of claimed quests that is shown. Null until it was shown once.</summary>
    int? _claimed;

    /// <summary>Lets the hero stand at his next place without a hop.</summary>
    public void Begin() => _claimed = null;

    public void GoTo(int claimed, double now)
    {
        if (claimed == _claimed)
            return;
        if (_claimed is not null)
            _hop = (now, slider.value);
        else
            slider.Set(stops[claimed]);
        _claimed = claimed;
    }

    /// <summary>Moves the hero on while he hops.</summary>
    public void Move(double now)
    {
        if (_claimed is not { } claimed || _hop is not var (since, from))
            return;
        float part = (float)Math.Min((now - since) / HopSeconds, 1);
        slider.Set(float.Lerp(from, stops[claimed], part));
        hero.Shift = new Vector2(0, HopHeight * 4 * part * (1 - part));
        if (part >= 1)
            _hop = null;
    }
}

using System.Numerics;

/// <summary>
/// Lets a thing float up and down on the water. During a song it rises whenever a ring from the middle runs past it.
/// </summary>
public sealed class Afloat : OnBeat
{
    const float LiftCells = 0.07f,
        RingCellsPerBeat = 2.2f,
        CalmSeconds = 3;

    Vector2 _place;

    protected override void Created() => _place = Object.LocalPosition;

    public override void Show(double? beat, double beatSeconds)
    {
        double wave = (beat ?? Clock.RealTime / CalmSeconds) / 2 - _place.Length() / RingCellsPerBeat / 2;
        Object.LocalPosition =
            _place + new Vector2(0, LiftCells * MathF.Sin((float)(wave - Math.Floor(wave)) * MathF.Tau));
    }
}

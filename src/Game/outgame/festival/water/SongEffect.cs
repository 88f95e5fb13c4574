using System.Numerics;
using Engine;

/// <summary>A short effect made of a few moving pictures, which can be begun again and again.</summary>
public sealed class SongEffect : Drawn
{
    public required SongEffectPiece[] pieces;

    float _age = float.PositiveInfinity,
        _length,
        _angle;
    bool _isMirrored,
        _isPerfect;

    /// <param name="lane">
    /// Where the strike went. The pieces are drawn for the right lane, and turned for the others.
    /// </param>
    /// <param name="isPerfect">False to leave out the pieces that only a perfect strike has.</param>
    public void Begin(MoonCollectDirection lane, bool isPerfect)
    {
        _age = 0;
        _isPerfect = isPerfect;
        _isMirrored = lane == MoonCollectDirection.Left;
        _angle = lane switch
        {
            MoonCollectDirection.Up => 90,
            MoonCollectDirection.Down => -90,
            _ => 0,
        };
    }

    public void Step(float seconds) => _age += seconds;

    public void End() => _age = float.PositiveInfinity;

    protected override void Created()
    {
        foreach (SongEffectPiece piece in pieces)
            _length = Math.Max(_length, piece.delay + piece.seconds);
    }

    public override void Draw(SpriteList into, in View view)
    {
        if (_age >= _length)
            return;
        Matrix3x2 lane =
                Matrix3x2.CreateRotation(_angle * MathF.PI / 180) * Matrix3x2.CreateScale(_isMirrored ? -1 : 1, 1),
            place = Object.ToWorld * view.Matrix;
        foreach (SongEffectPiece piece in pieces)
            if (_isPerfect || !piece.onlyPerfect)
                piece.Draw(into, _age, lane, place);
    }
}

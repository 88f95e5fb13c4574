using System.Collections;
using System.Numerics;
using Engine;

/// <summary>Draws a body away from its place on the ground: lifted while it hops, and leaning after a blow.</summary>
sealed class BodySway(Character body)
{
    const float BackSeconds = 0.2f;

    readonly Vector2 _usual = body.ChildTransform.LocalPosition;
    Vector2 _shift,
        _aside,
        _leansBy;
    double _leansSince;
    float _lift;
    Routine? _back;

    /// <summary>Draws the body that high above the ground.</summary>
    public void Lift(float height)
    {
        _lift = height;
        Place();
        if (body.Renderer is Figure figure)
            figure.lift = height;
    }

    /// <summary>Draws the body that far from its place until it is told otherwise.</summary>
    public void Shift(Vector2 cells)
    {
        _shift = cells;
        Place();
    }

    /// <summary>The body leans that far at once, and comes softly back.</summary>
    public void Lean(Vector2 cells)
    {
        _leansBy = cells;
        _leansSince = body.Clock.Time;
        _aside = cells;
        // Many blows at once need only one way back.
        if (_back is { HasEnded: false })
            Place();
        else
            _back = body.Run(Co_ComeBack());
    }

    IEnumerator Co_ComeBack()
    {
        try
        {
            while (!body.Clock.IsOver(_leansSince + BackSeconds))
            {
                _aside = _leansBy * (1 - Ease.InOutQuad.At((float)(body.Clock.Time - _leansSince) / BackSeconds));
                Place();
                yield return null;
            }
        }
        finally
        {
            _aside = Vector2.Zero;
            Place();
        }
    }

    void Place() => body.ChildTransform.LocalPosition = _usual + _shift + _aside + new Vector2(0, _lift);
}

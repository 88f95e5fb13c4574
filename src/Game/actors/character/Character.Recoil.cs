using System.Collections;
using System.Numerics;
using Engine;

/// <summary>Gives way to a blow and comes back. Only its picture does: no rule knows of it.</summary>
public abstract partial class Character
{
    const float RecoilSeconds = 0.2f,
        RecoilCells = 0.2f,
        HeavyRecoilCells = 0.05f;

    Vector2 _recoil,
        _leansBy;
    double _leansSince;
    float _lift;
    Routine? _recoiling;

    /// <summary>So high above its place on the ground.</summary>
    internal void LiftSprite(float height)
    {
        _lift = height;
        PlaceSprite();
        if (Renderer is Figure figure)
            figure.lift = height;
    }

    void Recoil(DamageInfo hit)
    {
        if (!hit.IsBlow)
            return;
        // From behind it would flinch or fall without knowing from whom.
        if (MathF.Abs(hit.IncomingDirection.X) > MathF.Abs(hit.IncomingDirection.Y))
            TurnPicture(hit.IncomingDirection.X > 0 ? Direction.Left : Direction.Right);
        Lean(
            new Vector2(hit.IncomingDirection.X, hit.IncomingDirection.Y)
                * (CanBePushed() ? RecoilCells : HeavyRecoilCells)
        );
        // One that walks or strikes goes on with it, and would flinch much later.
        if (Animator.State.name == idleStateName && Animator.HasParameter(HitAnimID))
            Animator.SetTrigger(HitAnimID);
    }

    /// <summary>That far at once, and softly back.</summary>
    protected void Lean(Vector2 cells)
    {
        (_leansBy, _leansSince, _recoil) = (cells, Clock.Time, cells);
        // Many blows at once need only one way back.
        if (_recoiling is { HasEnded: false })
            PlaceSprite();
        else
            _recoiling = Run(Co_Recoil());
    }

    IEnumerator Co_Recoil()
    {
        try
        {
            while (!Clock.IsOver(_leansSince + RecoilSeconds))
            {
                _recoil = _leansBy * (1 - Ease.InOutQuad.At((float)(Clock.Time - _leansSince) / RecoilSeconds));
                PlaceSprite();
                yield return null;
            }
        }
        finally
        {
            _recoil = Vector2.Zero;
            PlaceSprite();
        }
    }

    void PlaceSprite()
    {
        ChildTransform.LocalPosition = _spritePlace + _recoil + new Vector2(0, _lift);
    }
}

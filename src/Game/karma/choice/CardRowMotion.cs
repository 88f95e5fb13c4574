using System.Numerics;
using Audio.SFX;
using Engine;
using ChoiceCard = KarmaChoiceUIController.ChoiceCard;

/// <summary>
/// Moves a row of karma cards: by drags, clicks, keys and the wheel. Its position is counted in cards: at 1.5 the
/// second card and the third are equally far from the front.
/// </summary>
sealed class CardRowMotion(KarmaChoiceUIController row)
{
    const float NodSeconds = 0.2f,
        Nod = 0.04f;

    /// <summary>Moves the row, or the card in front.</summary>
    Tween? _moving;

    /// <summary>Where pointer and row were when the drag in progress began.</summary>
    (float PointerX, float Position)? _drag;

    /// <summary>Which place of the row is in front just now.</summary>
    public float Position { get; private set; }

    /// <summary>The card that was in front at first.</summary>
    public int First { get; private set; }

    /// <summary>The card at which the row comes to rest.</summary>
    public int Goal { get; private set; }

    public bool IsDragged => _drag is not null;

    bool IsMoving => _moving is { HasEnded: false };
    int Last => row.ActiveCards.Count - 1;

    /// <summary>Lets a new row stand with that card in front.</summary>
    public void Begin(int at)
    {
        First = Goal = at;
        Position = at;
    }

    /// <summary>Leaves the row where it is.</summary>
    public void Stop()
    {
        _drag = null;
        _moving?.Kill();
    }

    /// <summary>Moves to that card, or to the end of the row if it lies beyond.</summary>
    public void GoTo(int index)
    {
        Goal = Math.Clamp(index, 0, Last);
        row.LastClick.Forget();
        _moving?.Kill();
        float from = Position,
            to = Goal;
        _moving = row
            .Game.Tweens.Run(row, row.transitionDuration, part => ScrollTo(float.Lerp(from, to, part)))
            .With(row.transitionCurve);
    }

    /// <summary>Shows that the card in front has heard a click, although only the button below takes it.</summary>
    public void NodWith(ChoiceCard card)
    {
        if (IsMoving)
            return;
        Sfx.PlayUI(SfxId.UI_KarmaCardFocus);
        _moving = card.Swell(Nod, NodSeconds, row.focusedScale);
    }

    public void BeginDrag(Pointer pointer)
    {
        _moving?.Kill();
        _drag = (pointer.Position.X - pointer.Moved.X, Position);
    }

    /// <summary>Does nothing when the row was stopped during the drag.</summary>
    public void Drag(Pointer pointer)
    {
        if (_drag is not var (pointerX, position))
            return;
        float moved = (pointer.Position.X - pointerX) / row.Object.ToWorld.M11;
        ScrollTo(position - moved / row.Spacing);
    }

    /// <inheritdoc cref="Drag"/>
    public void EndDrag(Pointer pointer)
    {
        if (_drag is not var (_, began))
            return;
        _drag = null;
        float way = pointer.Position.X - pointer.PressedAt.X;
        GoTo(Math.Abs(way) < row.swipeThreshold ? Nearest(Position) : Nearest(began) - Math.Sign(way));
    }

    /// <summary>Follows the wheel. False when it has hardly moved.</summary>
    public bool Roll(Vector2 notches)
    {
        const float TooLittle = 0.01f;
        // Scrolling down and scrolling right both lead to the next card.
        float way = notches.Y != 0 ? -notches.Y : notches.X;
        if (Math.Abs(way) < TooLittle)
            return false;
        if (Math.Abs(way) >= 1)
            GoTo(Goal + (int)MathF.Round(way));
        else
        {
            // A touchpad sends many small parts of a notch. Each of them would otherwise turn a whole card.
            ScrollTo(Position + way);
            GoTo(Nearest(Position));
        }
        return true;
    }

    void ScrollTo(float position)
    {
        Position = Math.Clamp(position, 0, Last);
        row.Focus(Nearest(Position));
        row.UpdateCards();
    }

    static int Nearest(float position) => (int)MathF.Round(position);
}

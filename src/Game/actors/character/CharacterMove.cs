using System.Numerics;
using Engine;

/// <summary>
/// Moves a character from cell to cell: it steps, dashes, jumps, is pushed or slides, one at a time. This class shows
/// the movement, and <see cref="Character"/> decides which cells are taken meanwhile.
/// </summary>
public class CharacterMove : Component, IMovable
{
    const float HopHeight = 0.3f;
    static readonly Vector2 _shadowInAir = new(0.3f, 0.5f);

    public MovementType moveType;
    public Ease moveEase = Ease.Linear;

    Tween? _way;
    Action? _atHalf;
    double _endedAt = double.NegativeInfinity;

    /// <summary>While it slides over ice it can't act.</summary>
    public bool noJumpFlag { get; set; }
    public bool isIceSlipping { get; set; }

    public virtual MovementType MoveType => moveType;
    public virtual bool IsMoving => _way is not null;

    /// <summary>
    /// Whether something holds the character, so that its next step ends where it began. Whatever takes it to another
    /// cell all the same, such as a dash, frees it.
    /// </summary>
    public bool IsSticky { get; set; }

    /// <summary>Seconds of one step.</summary>
    public float StepSeconds { get; private set; }

    public Character character => field ??= Object.Need<Character>();
    public SceneObject? characterChildTransform { get; private set; }

    /// <summary>
    /// Told with the character and its cell: at the start the one that it has just taken, at the end the one that it
    /// has reached.
    /// </summary>
    public event Action<Character, Grid>? OnMoveStart,
        OnMoveEnd;

    protected virtual Ease StepEase => moveEase;

    bool Hops =>
        !isIceSlipping
        && moveType is not (MovementType.SlideGround or MovementType.SlideFlying or MovementType.SlideFlyingOnly);

    protected override void Disabled()
    {
        if (_way is null)
            return;
        character.SettleMove();
        character.Land();
    }

    public void Initialize(SceneObject? childTransform, float stepSeconds)
    {
        characterChildTransform = childTransform;
        StepSeconds = stepSeconds;
        noJumpFlag = isIceSlipping = IsSticky = false;
    }

    /// <summary>Whether the character is moving, or has stopped no more than so many seconds ago.</summary>
    public bool HasMovedWithin(float seconds) => IsMoving || !Clock.IsOver(_endedAt + seconds);

    /// <summary>Whether what lies on both cells lets it pass.</summary>
    public bool CanMoveTo(Grid? targetGrid)
    {
        if (targetGrid is null || character.ThisGrid is not { } from)
            return false;
        return targetGrid == from || Allows(from, from, targetGrid) && Allows(targetGrid, from, targetGrid);
    }

    public virtual void MoveTo(Grid targetGrid) => MoveTo(targetGrid, StepSeconds);

    public virtual void MoveTo(Grid targetGrid, float duration)
    {
        bool sticks = IsSticky;
        if (character.ThisGrid is not { } from || SetOut(targetGrid, sticks) is not { } reached)
            return;
        StartMove(reached, characterChildTransform, duration, LeavingCall(from, reached), () =>
            Arrive(from, reached, sticks)
        );
    }

    /// <summary>Straight and without a hop.</summary>
    public void DashTo(Grid targetGrid, float speed)
    {
        if (character.ThisGrid is not { } from || SetOut(targetGrid, sticks: false) is not { } reached)
            return;
        Travel(reached, StepSeconds / speed, Ease.Linear, Flight.None, LeavingCall(from, reached), () =>
            Arrive(from, reached, stuck: false)
        );
    }

    /// <summary>Moves only the picture. The caller sees to the cells.</summary>
    internal void GlideTo(Grid targetGrid, float duration) =>
        Travel(targetGrid, duration, Ease.Linear, Flight.None, null, null);

    /// <summary>The character passes a cell without stopping there.</summary>
    internal void TellCrossed(Grid crossed)
    {
        OnMoveStart?.Invoke(character, crossed);
        OnMoveEnd?.Invoke(character, crossed);
    }

    public virtual void JumpTo(Grid targetGrid, float jumpDuration, float jumpForce)
    {
        if (character.ThisGrid is not { } from || Take(targetGrid, sticks: false) is not { } reached)
            return;
        Travel(reached, jumpDuration, moveEase, Flight.Jump, LeavingCall(from, reached), () =>
        {
            character.Shadow.Restore();
            if (reached != from && character.ThisGrid == reached)
                character.CompleteMoveToGrid(reached);
        });
    }

    /// <summary>Knocks the character back and stuns it. If the cell is taken, it is stunned where it stands.</summary>
    public void PushMoveTo(Grid targetGrid, Character? stunCaster = null)
    {
        if (character.IsDie || !character.CanBePushed())
            return;
        ShowPush();
        bool isMoved = character.BePushedTo(targetGrid);
        if (isMoved)
        {
            StopMove();
            character.LoseWay();
        }
        character.ConditionHandler.AddEffect(StatusType.Stun, 0, stunCaster ?? character, this);
        // The stun may have brought it elsewhere, or killed it.
        if (isMoved && character.ThisGrid == targetGrid)
            Slide(targetGrid, StepSeconds);
    }

    /// <summary>
    /// Makes room for whoever comes down on a cell of the character, and throws it to that other one. But whoever was
    /// about to leave only goes sooner, and whoever is leaving already goes on.
    /// </summary>
    public void MakeRoomFor(Character comer, Grid cell, Grid thrownTo)
    {
        if (character.IsLeavingGrid && character.PrevGrid == cell)
        {
            character.ReleasePreviousGrid();
            return;
        }
        if (character.IsDie || !character.CanBePushed())
            return;
        if (character.StruckGrid is not { } escape || escape == character.ThisGrid)
        {
            PushMoveTo(thrownTo, comer);
            return;
        }
        if (DragTo(escape, StepSeconds) || DragTo(thrownTo, StepSeconds))
            character.LoseWay();
    }

    /// <summary>
    /// Drags the character along, whatever it is doing. False when that cell is taken: then it stays.
    /// </summary>
    public bool DragTo(Grid targetGrid, float seconds)
    {
        if (!character.BePushedTo(targetGrid))
            return false;
        StopMove();
        Slide(targetGrid, seconds);
        return true;
    }

    /// <summary>
    /// Slides over ice. The character holds its old cell to the end, and the caller ends <see cref="isIceSlipping"/>.
    /// </summary>
    public void SlipTo(Grid targetGrid, float duration, Action? onComplete = null)
    {
        bool sticks = IsSticky;
        if (character.ThisGrid is not { } from || SetOut(targetGrid, sticks) is not { } reached)
            return;
        isIceSlipping = true;
        Travel(reached, duration, Ease.Linear, Flight.None, null, () =>
        {
            if (reached != from && character.ThisGrid == reached)
                character.ReleasePreviousGrid();
            Arrive(from, reached, sticks);
            onComplete?.Invoke();
        });
    }

    /// <summary>
    /// Stops the picture where it is. The cells are the character's business: see <see cref="Character.SettleMove"/>.
    /// </summary>
    public void StopMove()
    {
        if (_way is not { } way)
            return;
        _way = null;
        way.Kill();
        // A character who is stopped before half time has left all the same.
        TellHalf();
    }

    /// <summary>
    /// A step with its hop. The half-time call also comes, once, when the step is stopped earlier; the last one only at
    /// its end.
    /// </summary>
    /// <param name="childTransform">Changes nothing: the character lifts its own picture.</param>
    protected void StartMove(
        Grid targetGrid,
        SceneObject? childTransform,
        float duration,
        Action? onMoveHalfway,
        Action? onMoveComplete
    ) =>
        Travel(
            targetGrid,
            duration,
            isIceSlipping ? Ease.Linear : StepEase,
            Hops ? Flight.Hop : Flight.None,
            onMoveHalfway,
            onMoveComplete
        );

    /// <summary>
    /// Takes the cell and tells the listeners. Null when one of them has killed the character or sent it elsewhere.
    /// </summary>
    Grid? SetOut(Grid target, bool sticks)
    {
        if (Take(target, sticks) is not { } reached)
            return null;
        OnMoveStart?.Invoke(character, reached);
        return character.ThisGrid == reached ? reached : null;
    }

    /// <summary>
    /// Takes the cell to which the way leads: the character's own if it is held there, or if the other is taken.
    /// </summary>
    Grid? Take(Grid target, bool sticks)
    {
        if (sticks)
            character.SettleMove();
        else
            character.StartMoveToGrid(target);
        if (character.ThisGrid != target)
            target.ReleaseReservation(character);
        return character.ThisGrid;
    }

    /// <summary>What happens halfway: the old cell is left. Null for a way that ends where it began.</summary>
    Action? LeavingCall(Grid from, Grid reached) => reached == from ? null : character.ReleasePreviousGrid;

    /// <summary>Slides onto a cell that the character has taken already.</summary>
    void Slide(Grid target, float seconds)
    {
        character.UpdateSortingOrder();
        Travel(target, seconds, Ease.Linear, Flight.None, null, () =>
        {
            if (character.ThisGrid == target)
                character.CompleteMoveToGrid(target);
        });
    }

    void Arrive(Grid from, Grid reached, bool stuck)
    {
        // The character has died, or is elsewhere by now.
        if (character.ThisGrid != reached)
            return;
        if (stuck)
            IsSticky = false;
        else if (reached != from)
            character.CompleteMoveToGrid(reached);
        if (!character.IsDie)
            OnMoveEnd?.Invoke(character, reached);
    }

    void Travel(Grid target, float seconds, Ease ease, Flight flight, Action? atHalf, Action? atEnd)
    {
        StopMove();
        Game.Tweens.Kill(Object);
        Game.Tweens.Kill(character.ChildTransform);
        Vector2 from = Object.Position,
            to = Character.PlaceOf(target);
        _atHalf = atHalf;
        Tween way = Game.Tweens.Run(Object, seconds, part =>
        {
            Object.Position = Vector2.Lerp(from, to, ease.At(part));
            if (flight != Flight.None)
                Fly(flight, part < 0.5f ? part * 2 : 2 - part * 2);
        });
        _way = way.With(Ease.Linear)
            .AtHalf(TellHalf)
            .OnCompleted(() =>
            {
                _endedAt = Clock.Time;
                atEnd?.Invoke();
                // The next way may have begun inside that call.
                if (_way == way)
                    _way = null;
            })
            .OnKilled(() =>
            {
                if (flight == Flight.Jump)
                    character.Shadow.Restore();
                // Another movement has taken over the picture, and the cells must not wait for it.
                if (_way != way)
                    return;
                character.SettleMove();
                character.Land();
            });
        if (flight == Flight.None)
            character.LiftSprite(0);
    }

    void Fly(Flight flight, float up)
    {
        character.LiftSprite(HopHeight * (flight == Flight.Hop ? Ease.OutQuad.At(up) : up));
        if (flight == Flight.Jump)
            character.Shadow.Scale(Vector2.Lerp(Vector2.One, _shadowInAir, Ease.OutCubic.At(up)));
    }

    void TellHalf()
    {
        Action? atHalf = _atHalf;
        _atHalf = null;
        atHalf?.Invoke();
    }

    void ShowPush() =>
        Pool.Get(Game.Of<Content>().Get<PushHitVfxSettings>(nameof(PushHitVfxSettings)).vfx, Object.Position);

    static bool Allows(Grid asked, Grid from, Grid to)
    {
        foreach (GridCover cover in asked.GridCovers)
            if (cover.IsAlive && !cover.AllowsMove(from, to))
                return false;
        return true;
    }

    enum Flight
    {
        None,
        Hop,
        Jump,
    }
}

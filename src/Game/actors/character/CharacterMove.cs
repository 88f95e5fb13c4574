using Engine;

/// <summary>Carries a character from cell to cell.</summary>
public partial class CharacterMove : Component, IMovable
{
    public MovementType moveType;
    public Ease moveEase = Ease.Linear;

    /// <summary>While it slides over ice it can't act.</summary>
    public bool noJumpFlag { get; set; }
    public bool isIceSlipping { get; set; }

    public virtual MovementType MoveType => moveType;
    public virtual bool IsMoving => false;

    /// <summary>Its next step ends where it began.</summary>
    public bool IsSticky { get; set; }

    /// <summary>Seconds of one step.</summary>
    public float MoveSpeed { get; private set; }

    public Character? character { get; private set; }
    public SceneObject? characterChildTransform { get; private set; }

    /// <summary>Who moves, and its cell: the one that it has just taken, and the one that it has reached.</summary>
    public event Action<Character, Grid>? OnMoveStart, OnMoveEnd;

    protected override void Created() => character = Object.Get<Character>();

    public void Initialize(SceneObject? childTransform, float moveSpeed) => (characterChildTransform, MoveSpeed) = (childTransform, moveSpeed);

    /// <summary>Whether what lies on both cells lets it pass.</summary>
    public bool CanMoveTo(Grid? targetGrid) => false;

    public virtual void JumpTo(Grid targetGrid, float jumpDuration, float jumpForce) { }
    public virtual void MoveTo(Grid targetGrid) => MoveTo(targetGrid, MoveSpeed);
    public virtual void MoveTo(Grid targetGrid, float duration) { }
    public void DashTo(Grid targetGrid, float speed) { }
    public void PushMoveTo(Grid targetGrid, Character? stunCaster = null) { }
    public void SlipTo(Grid targetGrid, float duration, Action? onComplete = null) { }

    protected void TellMoveStart()
    {
        if (character is { ThisGrid: { } taken }) OnMoveStart?.Invoke(character, taken);
    }

    protected void TellMoveEnd(Grid reached)
    {
        if (character is not null) OnMoveEnd?.Invoke(character, reached);
    }
}

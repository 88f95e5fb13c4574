using System.Numerics;
using Engine;

/// <summary>The actions themselves. Each says whether it began.</summary>
public abstract partial class Character
{
    protected AttackData? activeMainAttack;
    /// <summary>How many blows the attack has had.</summary>
    protected int attackTimingIndex;
    protected Action? pendingOnAttackTiming;

    /// <summary>The attacks that it has tried since somebody last counted.</summary>
    public int AttackAttemptCount { get; protected set; }

    /// <summary>Where its attack comes from, if that isn't where it stands.</summary>
    public Grid? AttackOriginGridOverride { get; protected set; }

    public void ResetAttackAttemptCount() => AttackAttemptCount = 0;

    public virtual bool PerformMoveAction(Grid targetGrid, Action? onStart = null, Action? onComplete = null) => false;
    public virtual bool PerformPushMoveAction(Grid targetGrid, Action? onStart = null, Action? onComplete = null) => false;
    public virtual bool PerformDashAction(Direction direction, int maxStep, float speed, Action? onStart = null, Action? onComplete = null) => false;

    public virtual bool PerformAnimDrivenDashAttackAction(AttackData? attackData, float moveStartDelay, float dashDuration, int maxTiles,
        Action? onStart = null, Action? onComplete = null) => false;

    public virtual bool PerformAttackWithBackstepAction(AttackData? attackData, Direction backDir, int maxStep, float duration, float startDelay,
        bool generateAttackFromPreBackstepGrid, Action? onStart = null, Action? onComplete = null) => false;

    public virtual bool PerformAttackAction(AttackData? attackData, Action? onAttackStart = null, Action? onAttackComplete = null, Action? onAttackTiming = null) => false;

    public virtual bool PerformJumpAction(Grid? targetGrid, float speedRateByMoveSpeed, float jumpForce, Action? onJumpStart = null, Action? onJumpComplete = null) => false;
    public virtual bool PerformTeleportAction(Grid? targetGrid, Action? onStart = null, Action? onComplete = null) => false;

    /// <summary>The moment of a blow.</summary>
    public virtual void OnAttackTiming() { }

    protected virtual void ClearAttackSequence() { }

    /// <summary>It has hit somebody.</summary>
    public virtual void OnAttackHit(AttackData attackData, IDamageable? target, DamageInfo damageInfo) { }

    public Vector3 GetAttackOriginWorldPosition() =>
        (AttackOriginGridOverride ?? ThisGrid)?.vector3Pos ?? new Vector3(Object.Position, 0);

    protected void SetAttackAnimationParameter(AttackData? attackData, bool active) { }

    public static Direction GetOppositeDirection(Direction dir) => dir switch
    {
        Direction.Down => Direction.Up,
        Direction.Left => Direction.Right,
        Direction.Right => Direction.Left,
        Direction.UpLeft => Direction.DownRight,
        Direction.UpRight => Direction.DownLeft,
        Direction.DownLeft => Direction.UpRight,
        Direction.DownRight => Direction.UpLeft,
        _ => Direction.Down,
    };

    /// <summary>Whether its clips move it while it attacks.</summary>
    public static bool ShouldUseAnimDrivenDashAttack(Animator? animator) => false;
}

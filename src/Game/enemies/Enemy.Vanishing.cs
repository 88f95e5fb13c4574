using System.Collections;
using Engine;

/// <summary>
/// Some enemies disappear for a while, such as underground. Meanwhile nobody can touch them, and they occupy no cell.
/// Whatever interrupts that, they always come back.
/// </summary>
public partial class Enemy
{
    const int FarthestReturn = 30;

    /// <summary>
    /// However much it is slowed, it strikes at least at this part of its usual speed while nobody can touch it. The
    /// hero would else wait for it for minutes.
    /// </summary>
    const float LeastSpeedAway = 0.5f;
    const float NoRoomSeconds = 0.5f,
        PlungeHeight = 1.5f,
        PlungeSeconds = 0.12f;

    Grid? _vanishedFrom;
    Ref<Enemy> _away;

    public bool IsVanished { get; private set; }

    protected override float EffectiveAttackVelocity =>
        IsVanished
            ? Math.Max(base.EffectiveAttackVelocity, data.AttackSpeed * LeastSpeedAway)
            : base.EffectiveAttackVelocity;

    /// <summary>
    /// Makes the enemy disappear. All its conditions end, and it can't get new ones until it comes back.
    /// </summary>
    public void Vanish()
    {
        if (IsVanished)
            return;
        ConditionHandler.ReleaseAllConditions();
        IsVanished = true;
        _vanishedFrom = ThisGrid;
        _away = this;
        HealthSystem.ApplyImmortal(float.MaxValue);
        GridClear();
        Collider.IsOn = false;
    }

    /// <summary>
    /// Comes back onto that cell, or onto the one that it left. If it isn't free, the nearest free one is taken.
    /// </summary>
    public void ComeBack(Grid? cell = null)
    {
        if (!IsVanished || IsDie)
            return;
        Grid? wished = cell ?? _vanishedFrom,
            free = wished is null || FitsOn(wished) ? wished : FindAnother(wished);
        if (!SetGrid(free))
        {
            After(NoRoomSeconds, () => ComeBack());
            return;
        }
        IsVanished = false;
        _away = default;
        HealthSystem.ReleaseImmortal();
        Collider.IsOn = true;
        Land();
        CompleteMoveToGrid(free);
    }

    /// <summary>Attacks from a cell on which the enemy doesn't stand.</summary>
    /// <param name="height">How high above the cell it starts, in cells.</param>
    public bool PerformAttackFrom(
        Grid cell,
        AttackData attack,
        Action? onAttackStart,
        Action onAttackComplete,
        Action? onAttackTiming = null,
        float height = PlungeHeight
    )
    {
        AttackOriginGridOverride = cell;
        Object.Position = PlaceOf(cell);
        // Drawn in front of anybody who stands there.
        Renderer.order = SortOrder.InRow(cell.y - 1);
        bool hasBegun = PerformAttackAction(attack, onAttackStart, Complete, onAttackTiming);
        if (hasBegun)
            Run(Co_Plunge(WindUpSeconds(attack), height));
        else
            AttackOriginGridOverride = null;
        return hasBegun;

        void Complete()
        {
            AttackOriginGridOverride = null;
            onAttackComplete();
        }
    }

    public override bool CanReceiveStatusEffect(StatusType status) =>
        !IsVanished && !IsDying && base.CanReceiveStatusEffect(status);

    public override bool CanBePushed() => !IsVanished && !IsDying && base.CanBePushed();

    /// <summary>If its room was switched off while the enemy was away, it comes back together with the room.</summary>
    protected override void Enabled()
    {
        base.Enabled();
        if (_away.Now is null || IsDie)
            return;
        IsVanished = true;
        ComeBack();
    }

    /// <summary>The nearest free cell to which the hero can get, or else any.</summary>
    Grid? FindAnother(Grid wished)
    {
        HashSet<Grid> reach = GameManager.Instance.ActivePlayer?.ThisGrid is { } hero ? FreeCells.ReachFrom(hero) : [];
        return GridQuery.GetAvailableGridAround(wished, FarthestReturn, cell =>
            reach.Contains(cell) && CanComeUpOn(cell)
        ) ?? GridQuery.GetAvailableGridAround(wished, FarthestReturn, CanComeUpOn);
    }

    /// <summary>
    /// Closed secret rooms don't count: nobody could defeat the enemy there, and the room would never be cleared.
    /// </summary>
    bool CanComeUpOn(Grid cell) => FitsOn(cell) && !RoomController.IsGridInClosedSecretZone(cell);

    /// <summary>Hangs above the cell until it attacks, then drops.</summary>
    IEnumerator Co_Plunge(float seconds, float height)
    {
        try
        {
            LiftSprite(height);
            yield return Wait.Seconds(seconds - PlungeSeconds);
            for (double start = Clock.Time; !Clock.IsOver(start + PlungeSeconds) && IsVanished; )
            {
                LiftSprite(height * (1 - Ease.InQuad.At((float)(Clock.Time - start) / PlungeSeconds)));
                yield return null;
            }
        }
        finally
        {
            LiftSprite(0);
            Shadow.Restore();
        }
    }
}

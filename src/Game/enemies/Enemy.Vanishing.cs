using System.Collections;
using Engine;

/// <summary>
/// Some dive away for a while: nobody can touch them, and they hold no cell. However that ends, they come back.
/// </summary>
public partial class Enemy
{
    const int FarthestReturn = 30;
    const float NoRoomSeconds = 0.5f,
        PlungeHeight = 1.5f,
        PlungeSeconds = 0.12f;

    Grid? _vanishedFrom;
    Ref<Enemy> _away;

    public bool IsVanished { get; private set; }

    /// <summary>Dives away. All conditions end, and nothing new befalls the enemy meanwhile.</summary>
    public void Vanish()
    {
        if (IsVanished || IsDie)
            return;
        ConditionHandler.ReleaseAllConditions();
        IsVanished = true;
        _vanishedFrom = ThisGrid;
        _away = this;
        HealthSystem.ApplyImmortal(float.MaxValue);
        GridClear();
        Collider.IsOn = false;
    }

    /// <summary>Comes back onto that cell or its old one. When it isn't free, onto the nearest that is.</summary>
    public void ComeBack(Grid? cell = null)
    {
        if (!IsVanished || IsDie)
            return;
        Grid? wished = cell ?? _vanishedFrom,
            free = wished is null || FitsOn(wished)
                ? wished
                : GridQuery.GetAvailableGridAround(wished, FarthestReturn, CanComeUpOn);
        if (!SetGrid(free))
        {
            After(NoRoomSeconds, () => ComeBack());
            return;
        }
        IsVanished = false;
        _away = default;
        HealthSystem.ReleaseImmortal();
        Collider.IsOn = true;
        Shadow.Restore();
        Land();
        CompleteMoveToGrid(free);
    }

    /// <summary>An attack that comes from a cell on which it doesn't stand.</summary>
    /// <param name="height">In cells, from where it comes down.</param>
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
        // In front of whoever stands there.
        Renderer.order = SortOrder.InRow(cell.y - 1);
        if (
            PerformAttackAction(
                attack,
                onAttackStart,
                () =>
                {
                    AttackOriginGridOverride = null;
                    onAttackComplete();
                },
                onAttackTiming
            )
        )
        {
            Run(Co_Plunge(WindUpSeconds(attack), height));
            return true;
        }
        AttackOriginGridOverride = null;
        return false;
    }

    public override bool CanReceiveStatusEffect(StatusType status) =>
        !IsVanished && !IsDying && base.CanReceiveStatusEffect(status);

    public override bool CanBePushed() => !IsVanished && !IsDying && base.CanBePushed();

    /// <summary>An enemy that was away when its room was switched off comes back with the room.</summary>
    protected override void Enabled()
    {
        base.Enabled();
        if (_away.Now is null || IsDie)
            return;
        IsVanished = true;
        ComeBack();
    }

    /// <summary>Behind a closed wall nobody could fell the enemy, and the room would never be clear.</summary>
    bool CanComeUpOn(Grid cell) => FitsOn(cell) && !RoomController.IsGridInClosedSecretZone(cell);

    /// <summary>Hangs above the cell until it strikes.</summary>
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
        }
    }
}

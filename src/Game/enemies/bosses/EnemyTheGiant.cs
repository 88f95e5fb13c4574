/*
 * Hooks into the base attack flow where a punch ends, where an attack reaches its timing and where
 * a hit lands. The end of a punch starts Co_Advance, which clears the next row, steps onto it if
 * he fits and only then reports the attack as complete. The second skill's timing starts
 * Co_Volley, which marks the columns and then fires down them one by one. Forward is down: Below
 * means y - 1, and the row behind him is y + 1.
 */
using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// A boss who moves down his room by one row after each punch and pushes everybody out of his way. His projectiles
/// start behind him.
/// </summary>
public sealed class EnemyTheGiant : EnemyBoss
{
    /// <summary>
    /// Two cells to each side make a row of five behind him. At most four are picked, so one column
    /// gets no shot when the whole row exists.
    /// </summary>
    const int Skill2SpawnPickCount = 4,
        Skill2ForwardAimDistanceGrids = 8,
        HalfRowBehind = 2,
        FarthestKnock = 64;
    const float Skill2ShotInterval = 0.15f;

    public required AttackData normalAttack,
        skill2Attack;

    Routine? _volley,
        _advance;

    /// <summary>His punch only counts as finished once he has taken his step.</summary>
    public override bool PerformAttackAction(
        AttackData? attackData,
        Action? onAttackStart = null,
        Action? onAttackComplete = null,
        Action? onAttackTiming = null
    ) =>
        base.PerformAttackAction(
            attackData,
            onAttackStart,
            attackData != normalAttack
                ? onAttackComplete
                : () =>
                {
                    // An advance that is still running is ended first, so that two of them don't
                    // move him at once.
                    _advance?.Stop();
                    _advance = Run(Co_Advance(onAttackComplete));
                },
            onAttackTiming
        );

    public override void OnAttackTiming()
    {
        if (AttackInHand != skill2Attack)
        {
            base.OnAttackTiming();
            return;
        }
        // Only the first timing of the skill starts a volley; later ones just count the index up.
        if (attackTimingIndex++ > 0)
            return;
        _volley?.Stop();
        _volley = Run(Co_Volley());
    }

    /// <summary>His punch throws the hero down to the next wall.</summary>
    public override void OnAttackHit(AttackData attackData, IDamageable? target, DamageInfo damageInfo)
    {
        base.OnAttackHit(attackData, target, damageInfo);
        if (
            attackData != normalAttack
            || target is not HealthSystem struck
            || struck.Object.Get<Player>() is not { IsDie: false, ThisGrid: { } own } player
        )
            return;
        // Goes down cell by cell and keeps the last free one: from y = 5, with 4 and 3 free and 2
        // blocked, the hero lands on 3. FarthestKnock bounds the loop.
        Grid last = own;
        for (int far = 0; far < FarthestKnock && Below(last) is { } next && IsFreeFor(player, next); far++)
            last = next;
        if (last != own)
            player.MoveSystem.PushMoveTo(last, this);
    }

    protected override void HandleDeath()
    {
        _volley?.Stop();
        base.HandleDeath();
    }

    IEnumerator Co_Advance(Action? onComplete)
    {
        // The callback is in the finally block so that it also runs when there is no row below or
        // the step is blocked. Otherwise such a punch would stay unfinished.
        try
        {
            if (ThisGrid is not { } own || Below(own) is not { } next)
                yield break;
            ClearRow(next);
            // Anybody who couldn't be pushed away blocks him.
            if (FitsOn(next))
                yield return Co_StepTo(next);
        }
        finally
        {
            onComplete?.Invoke();
        }
    }

    void ClearRow(Grid middle)
    {
        foreach (Vector2Int place in new Footprint(middle.pos, data.gridSize))
        {
            if (GridRepository.Instance.GetGridAt(place) is not { } cell)
                continue;
            BreakIce(cell);
            if (cell.GridEntity is not Player { IsDie: false } player || Below(cell) is not { } next)
                continue;
            // The ice below the hero goes before the check, as a wall still standing there could
            // make the cell count as taken.
            BreakIce(next);
            if (IsFreeFor(player, next))
                player.MoveSystem.MakeRoomFor(this, cell, next);
        }
    }

    IEnumerator Co_Volley()
    {
        if (ThisGrid is not { } own)
            yield break;
        List<Grid> behind = [];
        for (int x = -HalfRowBehind; x <= HalfRowBehind; x++)
            if (GridRepository.Instance.GetGridAt(own.x + x, own.y + 1) is { } cell)
                behind.Add(cell);
        List<Grid> picked = Game.Of<IChance>().PickSome(behind, Skill2SpawnPickCount);
        // All columns turn red at once. Whoever leaves one must see which others he had better not step into.
        List<List<Ref<SceneObject>>> marks =
        [
            .. picked.Select(
                (from, shot) => WayDown.Mark(this, skill2Attack, from.vector3Pos, shot * Skill2ShotInterval)
            ),
        ];
        int shots = 0;
        try
        {
            while (shots < picked.Count)
            {
                Shoot(picked[shots++].vector3Pos);
                yield return Wait.Seconds(Skill2ShotInterval);
            }
        }
        finally
        {
            // Columns already fired at keep their marks. If the volley ends after two of four
            // shots, only the marks of shots 2 and 3, counted from 0, are taken back; after a full
            // volley there are none left to return.
            foreach (Ref<SceneObject> mark in marks.Skip(shots).SelectMany(column => column))
                Pool.Return(mark.Now);
        }
    }

    void Shoot(Vector3 from)
    {
        PlayBossPatternSfx("AttackTheGiantSkill2.fire");
        AttackSystem.CreateModuleExecutor(
            skill2Attack,
            this,
            null,
            from - new Vector3(0, Skill2ForwardAimDistanceGrids, 0),
            from
        );
    }

    static void BreakIce(Grid cell)
    {
        if (cell.GridEntity is TheGiantIceWall wall)
            wall.BreakByGiantAdvance();
    }

    static bool IsFreeFor(Player player, Grid cell) => cell.IsWalkable && cell.IsOccupiable(player);

    static Grid? Below(Grid cell) => GridRepository.Instance.GetGridAt(cell.x, cell.y - 1);
}

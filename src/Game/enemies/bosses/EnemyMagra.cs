/*
 * Runs a boss fight in which stones fall down the columns, spines block cells, and an inhaling
 * skill drags the hero upwards. PerformAttackAction ties the inhaling to the start of skill 2 and
 * a step up to the end of skill 3, while OnAttackTiming drops the stones and raises the spines.
 * The spines work both ways: RaiseSpines pushes characters down out of their cells, and the same
 * spines later stop the gusts and the pull. Positions are counted from her current cell, so they
 * move up with her.
 */
using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// A boss who sits at the top of a gorge and drops stones. Rows of spines keep the hero away from her. When she
/// breathes in, they protect him: they keep him from being sucked towards her.
/// </summary>
public sealed class EnemyMagra : EnemyBoss
{
    /// <summary>
    /// The two spine offsets fit together. With her at y 10, the first row rises at y 7. Skill 3
    /// raises the next at y 8, and once she has stepped up to y 11, that row is 3 cells below her
    /// as well.
    /// </summary>
    const int AimDistanceGrids = 8,
        SpinePushMaxSteps = 3,
        Skill2StunGrade = 0,
        BossFrontRowOffsetY = -2,
        FirstSpinesOffsetY = -3,
        Gusts = 4;
    const float Skill2PullDelaySeconds = 1.8f,
        Skill2PullDurationSeconds = 0.5f,
        Skill2PullStepDurationSeconds = 0.08f;
    /// <summary>
    /// A fixed key passed along with the stun, the same for each inhaling.
    /// </summary>
    static readonly object _skill2StunSource = new();
    static readonly IReadOnlyList<int> _spineSpawnXs = [-2, -1, 0, 1, 2];
    static readonly IReadOnlyList<(float Left, float Right)> _skill1SpawnOffsetSets =
    [
        (-1.5f, 1.5f),
        (-0.5f, 1.5f),
        (-1.5f, 0.5f),
    ];

    public required AttackData normalAttack,
        skill1Attack,
        skill2Attack,
        skill3Attack;

    /// <summary>Shows the air on each cell through which she breathes in.</summary>
    public required Template gustPrefab;

    Routine? _skill2PullRoutine,
        _step;

    /// <summary>
    /// True during the gusts as well as the pull, since one routine does both. False before the
    /// first inhaling.
    /// </summary>
    public bool IsInhaling => _skill2PullRoutine is { HasEnded: false };

    public override bool PerformAttackAction(
        AttackData? attackData,
        Action? onAttackStart = null,
        Action? onAttackComplete = null,
        Action? onAttackTiming = null
    )
    {
        Action? start = onAttackStart,
            complete = onAttackComplete;
        // The routine starts from the callback and not right here, so asking for the attack
        // doesn't make her inhale until the action has begun.
        if (attackData == skill2Attack)
            start = () =>
            {
                _skill2PullRoutine?.Stop();
                _skill2PullRoutine = Run(Co_Inhale());
                onAttackStart?.Invoke();
            };
        // The caller's callback is handed on to Co_StepUp and not called here, so the attack
        // counts as complete only after the step.
        if (attackData == skill3Attack)
            complete = () =>
            {
                _step?.Stop();
                _step = Run(Co_StepUp(onAttackComplete));
            };
        return base.PerformAttackAction(attackData, start, complete, onAttackTiming);
    }

    public override void OnAttackTiming()
    {
        AttackData? attack = AttackInHand;
        if (attack != normalAttack && attack != skill1Attack && attack != skill3Attack)
        {
            base.OnAttackTiming();
            return;
        }
        // The base method isn't called for these three attacks, so the index has to be advanced
        // here. It goes up before the cell is checked, and later timings of the same attack do
        // nothing.
        if (attackTimingIndex++ > 0 || ThisGrid is not { } own)
            return;
        if (attack == skill3Attack)
            RaiseSpines(BossFrontRowOffsetY);
        else if (attack == skill1Attack)
            DropTwoStones(own);
        else
            DropOnTarget(own);
    }

    protected override IEnumerator Co_PlayBossIntro(FixedCanvasManager fixedCanvas)
    {
        yield return base.Co_PlayBossIntro(fixedCanvas);
        RaiseSpines(FirstSpinesOffsetY);
    }

    /// <summary>
    /// Her speed doesn't shorten this warning, or she would bite before the hero has been pulled to her.
    /// </summary>
    protected override float WarningSeconds(AttackData attack) =>
        attack == skill2Attack ? attack.warningSeconds : base.WarningSeconds(attack);

    Player? FindTarget() => aiMachine.blackBoard.nearEenmyCharacter as Player ?? GameManager.Instance.ActivePlayer;

    void DropTwoStones(Grid own)
    {
        PlayBossPatternSfx("AttackMagraSkill1.fire");
        (float left, float right) = Game.Of<IChance>().Pick(_skill1SpawnOffsetSets);
        Drop(skill1Attack, own.vector3Pos + new Vector3(left, 0, 0));
        Drop(skill1Attack, own.vector3Pos + new Vector3(right, 0, 0));
    }

    void DropOnTarget(Grid own)
    {
        // Takes the column from the hero and the row from her: with her at (5, 10) and the hero at
        // (3, 4), the stone starts at (3, 9). Without a target or such a cell, there is neither
        // stone nor sound.
        if (
            FindTarget()?.ThisGrid is not { } target
            || GridRepository.Instance.GetGridAt(target.x, own.y - 1) is not { } above
        )
            return;
        PlayBossPatternSfx("AttackMagraNormal.fire");
        Drop(normalAttack, above.vector3Pos);
    }

    void Drop(AttackData attack, Vector3 from)
    {
        // The aim lies straight below the start, so the stone keeps its column. The mark on the
        // ground gets the same start and must stay in step with it.
        AttackSystem.CreateModuleExecutor(attack, this, null, from - new Vector3(0, AimDistanceGrids, 0), from);
        WayDown.Mark(this, attack, from);
    }

    void RaiseSpines(int offsetY)
    {
        if (ThisGrid is not { } own)
            return;
        PlayBossPatternSfx("Magra.spine.summon");
        // One summoning covers the whole row and is disposed when the method returns, after the
        // last spine.
        using var rising = new Summoning(this, nameof(EnemyMagra), countsTowardsClear: false);
        foreach (int x in _spineSpawnXs)
        {
            if (GridRepository.Instance.GetGridAt(own.x + x, own.y + offsetY) is not { } cell)
                continue;
            // Has to come before the spine is placed, as whoever stands there would still hold the
            // cell.
            PushAway(cell);
            rising.PlaceAll(EnemyType.MagraSpine, [cell]);
        }
    }

    void PushAway(Grid from)
    {
        if (from.GridEntity is not Character { IsDie: false, MoveSystem: var feet } standing || standing == this)
            return;
        Grid? below = from;
        // Looks down through up to three cells. From y 8, if y 7 is occupied and y 6 is free, the
        // character goes to y 6. If y 7 can't be walked on, the search ends at once, so nobody is
        // pushed through a wall. If no cell fits, the character stays.
        for (int step = 0; step < SpinePushMaxSteps; step++)
        {
            below = GridRepository.Instance.GetGridAt(below.x, below.y - 1);
            if (below is not { IsWalkable: true })
                return;
            if (!below.IsOccupiable(standing))
                continue;
            feet.MakeRoomFor(this, from, below);
            return;
        }
    }

    IEnumerator Co_Inhale()
    {
        if (FindTarget() is not { IsDie: false, ThisGrid: not null } found)
            yield break;
        // The hero may be gone after a wait, so he is looked up through this reference again
        // before he is stunned or pulled.
        Ref<Player> target = found;
        double start = Clock.Time;
        for (int gust = 1; gust <= Gusts; gust++)
        {
            ShowGust();
            // The times are counted from the start, so late frames don't add up. Gusts show at 0,
            // 0.45, 0.9 and 1.35 seconds, and the one after the loop at 1.8.
            while (!Clock.IsOver(start + gust * Skill2PullDelaySeconds / Gusts))
                yield return null;
        }
        ShowGust();
        // Whoever can't be hit at this moment escapes both the stun and the pull.
        if (IsDie || target.Now is not { HealthSystem.IsHittable: true, ConditionHandler: var conditions } hero)
            yield break;
        conditions.AddEffect(StatusType.Stun, Skill2StunGrade, this, _skill2StunSource);
        double end = Clock.Time + Skill2PullDurationSeconds;
        bool isDrawn = false;
        // TryDragUp ends the pull at the front row, at a spine or at a wall: with her at y 10, the
        // hero gets no higher than y 8. The time is checked between steps, so a step that has
        // begun is finished. With steps of 0.08 seconds, at most seven begin within the half
        // second.
        while (!Clock.IsOver(end) && !IsDie && target.Now is { IsDie: false } && TryDragUp(hero))
        {
            // Only once: what the player presses from now on is meant for where the hero comes free.
            if (!isDrawn)
                hero.LoseWay();
            isDrawn = true;
            while (hero.MoveSystem.IsMoving)
                yield return null;
        }
    }

    /// <summary>Pulls the hero up by one cell. False when he has reached her, or something stops him.</summary>
    bool TryDragUp(Player hero) =>
        ThisGrid is { } own
        && hero.ThisGrid is { } at
        && at.y < own.y + BossFrontRowOffsetY
        && GridRepository.Instance.GetGridAt(at.x, at.y + 1) is { IsWalkable: true } next
        && next.IsOccupiable(hero)
        && hero.MoveSystem.DragTo(next, Skill2PullStepDurationSeconds);

    /// <summary>Shows the air that she breathes in. Spines stop it, so the cells behind them are safe.</summary>
    void ShowGust()
    {
        if (ThisGrid is not { } own)
            return;
        // Goes down each column from her front row and ends at the first wall or shelter. With her
        // at y 10, an open column shows air from y 8 down to y 3.
        foreach (int x in _spineSpawnXs)
            for (
                int y = own.y + BossFrontRowOffsetY;
                y > own.y - AimDistanceGrids
                    && GridRepository.Instance.GetGridAt(own.x + x, y) is { IsWalkable: true } cell
                    && !WayDown.IsShelter(cell, this);
                y--
            )
                Pool.Get(gustPrefab, PlaceOf(cell));
    }

    IEnumerator Co_StepUp(Action? onComplete)
    {
        try
        {
            if (
                ThisGrid is { } own
                && GridRepository.Instance.GetGridAt(own.x, own.y + 1) is { } above
                && FitsOn(above)
            )
                yield return Co_StepTo(above);
        }
        finally
        {
            // Called even if there is no room for the step, or the attack would never be reported
            // as complete.
            onComplete?.Invoke();
        }
    }
}

using System.Collections;
using Engine;

/// <summary>
/// A boss who plants bombs and creates fields in which everybody is slower. At half of his health he transforms into
/// his future self.
/// </summary>
public sealed class EnemyTimeTraveler : EnemyBoss
{
    const int CellsAhead = 2;

    public required AttackData timeTravelerSkillAttack,
        timeTravelerSkill2Attack;
    public required Template bombObjectPrefab,
        transformedBombObjectPrefab,
        slowTimeAreaPrefab;
    public required AttackData bombExplosionAttack,
        transformedBombExplosionAttack;

    /// <summary>His picture after the transformation.</summary>
    public required Picture transformedPicture;
    public float transformHpThreshold = 0.5f,
        transformFallbackDuration = 1;

    /// <summary>The number of bombs that one use of the first skill plants.</summary>
    public int randomBombs = 5;

    /// <summary>Seconds from planting a bomb to its explosion.</summary>
    public float bombDelay = 2;

    /// <summary>How far an explosion reaches to each side, in cells.</summary>
    public int bombRadius = 1,
        transformedBombRadius = 2;

    /// <summary>How far a line of bombs reaches to each side of its middle, in cells.</summary>
    public int halfLineLength = 5;

    /// <summary>Seconds between two pairs of bombs in a line.</summary>
    public float skill2InstallInterval = 1;

    /// <summary>The least number of seconds between random bombs and a line of bombs.</summary>
    public float leastSecondsToLine = 4;
    public float slowFieldInterval = 15;

    readonly List<Routine> _bombs = [];
    Picture? _usualPicture;
    Routine? _slowing,
        _transforming;
    Grid? _pivot;
    bool _hasTransformed;

    public override bool Initialize(Grid? newGrid)
    {
        if (!base.Initialize(newGrid))
            return false;
        _pivot = GridRepository.Instance.GetUnderGrid(newGrid, CellsAhead);
        // He may begin anew while he stands in the room.
        _slowing?.Stop();
        _slowing = Run(Co_SlowTime());
        return true;
    }

    public override string GetBossPatternAttackSfxKey(AttackData attackData, string phase)
    {
        string kind = _hasTransformed && !IsSkill(attackData) ? "beam" : "attack";
        return phase == "start" ? $"TimeTraveler.{kind}.warning"
            : phase.StartsWith("fire", StringComparison.OrdinalIgnoreCase) ? $"TimeTraveler.{kind}.fire"
            : base.GetBossPatternAttackSfxKey(attackData, phase);
    }

    public override void OnAttackTiming()
    {
        AttackData? attack = AttackInHand;
        // These two skills only plant bombs.
        if (!IsSkill(attack))
        {
            base.OnAttackTiming();
            return;
        }
        if (attackTimingIndex++ > 0)
            return;
        PlayBossPatternSfx("TimeTraveler.attack.fire");
        if (attack == timeTravelerSkillAttack)
        {
            AttackSystem.KeepWaiting(timeTravelerSkill2Attack, leastSecondsToLine);
            UseSkill1InstallRandomBombs();
        }
        else
        {
            AttackSystem.KeepWaiting(timeTravelerSkillAttack, timeTravelerSkillAttack.cooldown);
            Run(Co_LayLine());
        }
    }

    public void UseSkill1InstallRandomBombs()
    {
        List<Grid> free = [];
        foreach (GridTile tile in GameManager.Instance.CurrentRoom?.GetWalkableGridTiles() ?? [])
            if (CellAt(tile.GridPosition) is { IsWalkable: true } cell)
                free.Add(cell);
        foreach (Grid cell in Game.Of<IChance>().PickSome(free, randomBombs))
            InstallBomb(cell);
    }

    /// <summary>Plants a bomb. It keeps its size, even if he transforms before it explodes.</summary>
    public void InstallBomb(Grid cell)
    {
        if (IsDie)
            return;
        _bombs.RemoveAll(static bomb => bomb.HasEnded);
        _bombs.Add(
            Run(
                _hasTransformed
                    ? Co_Bomb(cell, transformedBombObjectPrefab, transformedBombExplosionAttack, transformedBombRadius)
                    : Co_Bomb(cell, bombObjectPrefab, bombExplosionAttack, bombRadius)
            )
        );
    }

    protected override void Disabled()
    {
        _transforming?.Stop();
        _transforming = null;
        if (_usualPicture is { } usual)
            Renderer.picture = usual;
        _usualPicture = null;
        _pivot = null;
        _hasTransformed = false;
        base.Disabled();
    }

    protected override void Update()
    {
        base.Update();
        if (_transforming is null && !IsDie && HealthSystem.HealthRatio <= transformHpThreshold)
            _transforming = Run(Co_Transform());
    }

    protected override void HandleDeath()
    {
        DropBombs();
        base.HandleDeath();
        _transforming?.Stop();
    }

    bool IsSkill(AttackData? attack) => attack == timeTravelerSkillAttack || attack == timeTravelerSkill2Attack;

    IEnumerator Co_Transform()
    {
        while (aiMachine.blackBoard.isActionInProgress)
            yield return null;
        _hasTransformed = true;
        PlayBossPatternSfx("TimeTraveler.transform");
        aiMachine.OnDisableAI();
        try
        {
            yield return Co_PlayTransform(transformFallbackDuration);
            _usualPicture = Renderer.picture;
            Renderer.picture = transformedPicture;
        }
        finally
        {
            if (!IsDie)
                aiMachine.OnEnableAI();
        }
    }

    IEnumerator Co_SlowTime()
    {
        // The fight only starts once he has been introduced.
        do yield return null;
        while (GameManager.Instance.onGameStop);
        while (!IsDie)
        {
            if (GridRepository.Instance.GetUnderGrid(ThisGrid, CellsAhead) is { } middle)
                Pool.Get(slowTimeAreaPrefab, PlaceOf(middle)).Need<TimeSlowFieldZone>().ActivateAt(middle);
            yield return Wait.Seconds(slowFieldInterval);
        }
    }

    /// <summary>Plants a line of bombs, from both ends towards the middle.</summary>
    IEnumerator Co_LayLine()
    {
        if (_pivot is not { } pivot)
            yield break;
        for (int far = halfLineLength; far > 0; far--)
        {
            Lay(-far);
            Lay(far);
            yield return Wait.Seconds(skill2InstallInterval);
        }
        Lay(0);

        void Lay(int x)
        {
            if (CellAt(pivot.pos + new Vector2Int(x, 0)) is { IsWalkable: true } cell)
                InstallBomb(cell);
        }
    }

    IEnumerator Co_Bomb(Grid cell, Template look, AttackData blast, int radius)
    {
        List<Grid> struck = GridQuery.GetCrossGrids(cell, radius);
        PlayBossPatternSfx("TimeTraveler.bomb.install", PlaceOf(cell));
        SceneObject bomb = Pool.Get(look, PlaceOf(cell));
        bool isHeavy = IsHeavy(blast.damageRate);
        List<Ref<SceneObject>> warnings = struck.ConvertAll<Ref<SceneObject>>(next =>
            DangerArea.Show(next, bombDelay, isHeavy: isHeavy)
        );
        bool hasWaited = false;
        try
        {
            yield return Wait.Seconds(bombDelay);
            hasWaited = true;
        }
        finally
        {
            Pool.Return(bomb);
            if (!hasWaited)
                foreach (Ref<SceneObject> warning in warnings)
                    Pool.Return(warning.Now);
        }
        PlayBossPatternSfx("TimeTraveler.bomb.explode", PlaceOf(cell));
        AttackSystem.GenerateAttack(blast, this, targetingResult: new([.. struck.Select(next => next.vector3Pos)]));
    }

    void DropBombs()
    {
        foreach (Routine bomb in _bombs)
            bomb.Stop();
        _bombs.Clear();
    }

    static Grid? CellAt(Vector2Int place) => GridRepository.Instance.GetGridAt(place);
}

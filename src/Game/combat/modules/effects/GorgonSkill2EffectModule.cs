using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>Snakes attack the target, one after the other, each from one of three sides.</summary>
public sealed class GorgonSkill2EffectModule : BaseEffectModule
{
    static readonly IReadOnlyList<(Vector2Int Aside, Vector2Int Along, string State, int Wide)> _sides =
    [
        (new(-2, 0), new(1, 0), "Side", 1),
        (new(0, 2), new(0, 1), "Forward", 1),
        (new(2, 0), new(1, 0), "Side", -1),
    ];

    /// <summary>The snake. It is drawn looking right, and returns itself to the pool.</summary>
    public required Template effectPrefab;
    public required AttackData sideAttack;
    public int attackCount = 3;
    public float attackDelay = 0.8f;

    public override void Execute(EffectContext context) => context.RunOnCaster(Co_Strike(context));

    IEnumerator Co_Strike(EffectContext context)
    {
        for (int i = 0; i < attackCount && context.Caster is { IsDie: false } caster; i++)
        {
            Strike(context, caster);
            yield return Wait.Seconds(attackDelay);
        }
    }

    /// <summary>
    /// Sends one snake, unless all three sides are blocked, such as in a corner. It is too quick for whoever needs more
    /// than one step to leave its red, as when the Gorgon has him at a wall.
    /// </summary>
    void Strike(EffectContext context, Character caster)
    {
        GridRepository cells = GridRepository.Instance;
        if (context.FindTargets() is not { Positions: [var target, ..] } || cells.CellAt(target) is not { } middle)
            return;
        var free = _sides
            .Where(side =>
                cells.GetGridAt(middle.pos + side.Aside) is { IsWalkable: true, GridEntity: not IStopsProjectiles }
                && WayOut.FurtherSteps(middle, Struck(side.Along), avoidsOthers: false) is 0
            )
            .ToList();
        if (free.Count == 0)
            return;
        (Vector2Int aside, Vector2Int along, string state, int wide) = Game.Of<IChance>().Pick(free);
        Vector2 spot = Character.PlaceOf(middle) + new Vector2(aside.x, aside.y);
        SceneObject snake = Pool.Get(effectPrefab, spot);
        snake.LocalScale = new(wide, 1);
        snake.NeedInChildren<Animator>().Play(state);
        CharacterAudio.TryPlayGorgonSound(caster.Object, "snakeeyecast", spot);
        var step = new Vector3(along.x, along.y, 0);
        caster.AttackSystem.GenerateAttack(
            sideAttack,
            caster,
            targetingResult: new([target + step, target, target - step])
        );

        // Beyond the walls there is nothing to strike.
        List<Grid> Struck(Vector2Int along) =>
            [middle, cells.GetGridAt(middle.pos + along) ?? middle, cells.GetGridAt(middle.pos - along) ?? middle];
    }
}

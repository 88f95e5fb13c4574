using System.Collections;
using Engine;

/// <summary>Calls an enemy into the room, or lays something on its ground.</summary>
public sealed class SummonEffectModule : BaseEffectModule
{
    public required Template summonObject;

    /// <summary>With a range of 0 nobody is called onto a cell where somebody stands.</summary>
    public bool isGridEntity;

    /// <summary>Cells to each side, of which a free one is picked; 0 for the very cell of the effect.</summary>
    public int range;
    public float spawnDelaySeconds;
    public bool playSummonEffect;
    public Template? summonEffectPrefab;

    public override void Execute(EffectContext context)
    {
        if (!CanSummon(context))
            return;
        Grid? cell = FindCell(context);
        Announce(cell);
        if (spawnDelaySeconds > 0 && context.CasterObject is { IsAlive: true })
            context.RunOnCaster(Co_Summon(context, cell));
        else
            Summon(context, cell);
    }

    /// <summary>Where it was announced. Only if somebody has stepped there since, another cell is looked for.</summary>
    IEnumerator Co_Summon(EffectContext context, Grid? announced)
    {
        yield return Wait.Seconds(spawnDelaySeconds);
        if (CanSummon(context))
            Summon(context, announced is not null && Summoning.IsFree(announced) ? announced : FindCell(context));
    }

    void Summon(EffectContext context, Grid? cell)
    {
        using var summoning = new Summoning(context, nameof(SummonEffectModule));
        if (cell is null || summoning.Place(summonObject, cell) is not Enemy enemy)
            return;
        enemy.aiMachine.OnDisableAiTime(Summoning.DazedSeconds);
        (context.Caster as ISummoner)?.RegisterSummon(enemy);
    }

    Grid? FindCell(EffectContext context)
    {
        if (GridRepository.Instance.GetGridAt(context.effectPosition) is not { } middle)
            return null;
        if (range <= 0)
            return isGridEntity && middle.HasMainObject() ? null : middle;
        List<Grid> free = GridQuery.GetMatrixGrids(middle, range + 1, Summoning.IsFree);
        return free.Count == 0 ? null : Game.Of<IChance>().Pick(free);
    }

    void Announce(Grid? cell)
    {
        if (playSummonEffect && summonEffectPrefab is not null && cell is not null)
            Pool.Get(summonEffectPrefab, new(cell.x, cell.y));
    }

    /// <summary>Who has fallen lies in the room for a moment, and calls nobody into it any more.</summary>
    static bool CanSummon(EffectContext context) =>
        context.Caster is not { IsDie: true } && (context.Caster is not ISummoner summoner || summoner.CanSummonMore());
}

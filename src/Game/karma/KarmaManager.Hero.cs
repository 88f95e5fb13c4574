using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>What karma gives the hero of a run, and what it costs.</summary>
public partial class KarmaManager
{
    /// <summary>From the cell that the hero leaves to the one that it goes to.</summary>
    public event Action<Grid, Grid>? OnPlayerAboutToMove;

    /// <summary>While it lasts, the hero can't charge its skill.</summary>
    public bool IsActiveSkillUseBlocked => Cards.SkillBlocks > 0;

    /// <summary>The hero wanted to charge its skill all the same.</summary>
    public event Action<Player>? OnActiveSkillRefused;

    /// <summary>Ask only when the hero wants to charge its skill, since a refusal is told.</summary>
    public bool RefusesActiveSkill(Player player)
    {
        if (IsActiveSkillUseBlocked)
            OnActiveSkillRefused?.Invoke(player);
        return IsActiveSkillUseBlocked;
    }

    public void RegisterActiveSkillUseBlock() => Cards.SkillBlocks++;

    public void UnregisterActiveSkillUseBlock() => Cards.SkillBlocks = Math.Max(0, Cards.SkillBlocks - 1);

    /// <summary>Without their skill these heroes would have nothing left.</summary>
    public static bool ShouldSuppressActiveSkillBlockFor(PlayerType playerType) =>
        !HeroRecords.ChargesSkill(playerType);

    public void NotifyPlayerAboutToMove(Grid fromGrid, Grid toGrid) => OnPlayerAboutToMove?.Invoke(fromGrid, toGrid);

    /// <summary>A hero that was made anew gets what was bought for the run, and its cards.</summary>
    public void LoadFromRuntime(Player player)
    {
        NotifyPermanentKarmaChanged();
        player.AttributeSystem.ForceRecalculate();
        Shield.Sync(player, refills: true);
        Run(Co_ShieldOnceMore(player));
        Goods.TryLiftCurses();
        Cards.Restore(player);
        Gauge.Settle(save: false, emitEvent: true);
        Choices.Resume();
        Blessings.Resume();
    }

    /// <summary>Takes back what the cards of the run did to the hero.</summary>
    public void CleanUpAppliedEffects() => Cards.CleanUp();

    /// <summary>What a card has brought over the hero for some floors comes nearer to its end.</summary>
    public void AdvanceNegativeKarmaFloor(int fromFloor, int toFloor) =>
        Cards.Advance(ProgressFloorOf(fromFloor), ProgressFloorOf(toFloor));

    /// <summary>A classic run goes on with its next stage.</summary>
    /// <param name="previousGlobalFloor">The last one before, counted through the whole run.</param>
    public void AdvanceNegativeKarmaClassicSegment(int previousGlobalFloor) =>
        Cards.Advance(previousGlobalFloor, ProgressFloorOf(0));

    public void PurifyAllAcquiredNegativeKarma(Player player) => Cards.Purify(player);

    public void ApplyFixedLoadoutEffect(KarmaCardEffect effect, Player player) => Cards.Give(effect, player);

    /// <summary>What an effect may draw from while its card is taken.</summary>
    public bool TryCreateDeterministicEffectRandom(string? effectId, [NotNullWhen(true)] out IChance? random) =>
        Chance.TryBegin(effectId, out random);

    /// <summary>Some cards make all enemies of a floor elites.</summary>
    public bool ShouldForceEliteSpawn(int targetFloor) => Cards.ForcesElitesOn(ProgressFloorOf(targetFloor));

    /// <summary>Each segment of a classic run begins at floor 0 again, but curses count on.</summary>
    internal static int ProgressFloorOf(int floor) =>
        StageManager.GetStableRoomSaveKeyForLinearFloor(floor, SaveLoadDataManager.Instance.Progress);

    /// <summary>The hero's health is whole only once all that came with him is counted.</summary>
    IEnumerator Co_ShieldOnceMore(Player player)
    {
        Ref<Player> meant = player;
        yield return null;
        if (meant.Now is { } hero)
            Shield.Sync(hero, refills: true);
    }
}

using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>What karma gives the hero of a run, and what it costs.</summary>
public partial class KarmaManager
{
    /// <summary>The hero is about to step from the first cell to the second.</summary>
    public event Action<Grid, Grid>? OnPlayerAboutToMove;

    /// <summary>True while a curse forbids the hero to charge his skill.</summary>
    public bool IsActiveSkillUseBlocked => KarmaRuntimeModifiers.Tuning.IsActiveSkillBlocked;

    /// <summary>The hero tried to charge his skill, but a curse forbids it.</summary>
    public event Action<Player>? OnActiveSkillRefused;

    /// <summary>
    /// The hero has got another normal attack. Cards that had changed the old one change this one, too.
    /// </summary>
    public event Action<Player>? OnNormalAttackRebound;

    public void RefreshMergeAfterNormalAttackRebound(Player player) => OnNormalAttackRebound?.Invoke(player);

    /// <summary>Called when the hero tries to charge his skill. A curse that forbids it shows itself.</summary>
    public bool TryRefuseActiveSkill(Player player)
    {
        if (!IsActiveSkillUseBlocked)
            return false;
        OnActiveSkillRefused?.Invoke(player);
        return true;
    }

    /// <summary>True for heroes who would have nothing left without their skill.</summary>
    public static bool ShouldSuppressActiveSkillBlockFor(PlayerType playerType) =>
        !HeroRecords.ChargesSkill(playerType);

    public void NotifyPlayerAboutToMove(Grid fromGrid, Grid toGrid) => OnPlayerAboutToMove?.Invoke(fromGrid, toGrid);

    /// <summary>
    /// Call it when the hero was created again, for instance after a load. Gives him what was bought for the run and
    /// the cards that the run has taken, and goes on with choices and blessings that are still owed.
    /// </summary>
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

    /// <summary>Brings curses that last for some floors nearer to their end.</summary>
    public void AdvanceNegativeKarmaFloor(int fromFloor, int toFloor) =>
        Cards.Advance(ProgressFloorOf(fromFloor), ProgressFloorOf(toFloor));

    /// <summary>Call it when a classic run goes on with its next stage.</summary>
    /// <param name="previousGlobalFloor">The last floor of the stage before, counted through the whole run.</param>
    public void AdvanceNegativeKarmaClassicSegment(int previousGlobalFloor) =>
        Cards.Advance(previousGlobalFloor, ProgressFloorOf(0));

    public void PurifyAllAcquiredNegativeKarma(Player player) => Cards.Purify(player);

    public void ApplyFixedLoadoutEffect(KarmaCardEffect effect, Player player) => Cards.Give(effect, player);

    /// <summary>Gives an effect its random generator, but only while its card is being taken.</summary>
    public bool TryCreateDeterministicEffectRandom(string? effectId, [NotNullWhen(true)] out IChance? random) =>
        Chance.TryBegin(effectId, out random);

    /// <summary>Some cards make all enemies of a floor elites.</summary>
    public bool ShouldForceEliteSpawn(int targetFloor) => Cards.ForcesElitesOn(ProgressFloorOf(targetFloor));

    /// <summary>
    /// The floor as curses count it, through the whole run: in a classic run each segment begins at floor 0 again.
    /// </summary>
    internal static int ProgressFloorOf(int floor) =>
        StageManager.GetStableRoomSaveKeyForLinearFloor(floor, SaveLoadDataManager.Instance.Progress);

    /// <summary>
    /// Calculates the shield again one step later. It depends on the hero's maximum health, which his equipment
    /// changes, and that is loaded after his karma.
    /// </summary>
    IEnumerator Co_ShieldOnceMore(Player player)
    {
        Ref<Player> meant = player;
        yield return null;
        if (meant.Now is { } hero)
            Shield.Sync(hero, refills: true);
    }
}

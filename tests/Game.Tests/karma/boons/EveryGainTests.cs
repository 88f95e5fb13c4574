/*
 * Puts each KarmaPositiveEffect of the content through the same round in one running game: taken,
 * used in a blow, saved, loaded and cleaned up. The state is compared as text from Numbers, once
 * against the moment before the save and otherwise against the start. Every round needs the one
 * before to have left nothing behind. Differences are gathered and reported together at the end.
 */
using Xunit;

/// <summary>Each gain in the first room of a stage: taken, fought with, saved, loaded and given back.</summary>
public sealed class EveryGainTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("stage");
    readonly KarmaManager _karma;
    readonly SaveLoadDataManager _save;

    public EveryGainTests()
    {
        (_karma, _save) = (_driver.Find<KarmaManager>(), _driver.Find<SaveLoadDataManager>());
        _driver.WaitForRoom();
        Lay(0, "fork", BlessTag.Time);
        Lay(4, "long-sword", BlessTag.Power);
        Rest();
    }

    static Player Hero => GameManager.Instance.ActivePlayer;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Whatever_is_gained_comes_back_after_a_load_and_goes_with_the_run()
    {
        var mistakes = new List<string>();
        // Read only once. Whatever one gain leaves behind is therefore reported for the later ones
        // too.
        string[] plain = Numbers();
        foreach (KarmaPositiveEffect gain in _driver.Content.All<KarmaPositiveEffect>())
        {
            // The price adds nothing of its own, so a difference comes from the gain. A refused
            // card ends the whole test.
            Assert.True(_karma.Cards.Take(gain, new PlainPrice { effectId = "price" }, gain.Grade, 1), gain.Name);
            Rest();
            // These can't show in the numbers yet: a heal finds the health already full after
            // Rest, and another waits for a lost blessing.
            bool waits =
                gain
                is KarmaPositiveKarmaAcquisitionBonusEffect
                    or KarmaPositiveHealEffect
                    or KarmaPositiveAttackOnBlessingDestroyedEffect;
            if (gain.ReapplyOnRespawn && !waits && plain.SequenceEqual(Numbers()))
                mistakes.Add($"{gain.Name} does nothing");
            Strike();
            string[] before = Numbers();
            _save.SaveRuntimeCheckpointAtGateway(immediate: true);
            _save.LoadSaveIntoRuntime();
            GameManager.Instance.StartSavedRoom();
            Rest();
            if (!before.SequenceEqual(Numbers()))
                mistakes.Add(
                    $"{gain.Name} after a load: {string.Join(", ", Numbers().Except(before))} in place of "
                        + $"{string.Join(", ", before.Except(Numbers()))}"
                );
            // Effects, saved cards and line grades are put back separately. A card still on the
            // list would come back with the next round's load.
            _karma.CleanUpAppliedEffects();
            _save.ClearAcquiredKarmaCards();
            BingoManager.Instance.RefreshBingoGradesAndNotify();
            Rest();
            if (!plain.SequenceEqual(Numbers()))
                mistakes.Add($"{gain.Name} leaves {string.Join(", ", Numbers().Except(plain))}");
        }
        Assert.True(mistakes.Count == 0, string.Join("\n", mistakes));
    }

    void Lay(int slot, string name, BlessTag tag)
    {
        var blessing = new BlessInstance(_driver.Content.Get<Bless>(name), 1);
        blessing.ForceSetTag(tag);
        _driver.Lay(slot, blessing);
    }

    void Strike()
    {
        Hero.PerformAttackAction(Hero.normalAttack);
        Hero.HealthSystem.TakeDamage(Fighters.Hit(1));
        _driver.Run(0.3f);
    }

    /// <summary>
    /// Runs for 3 × 0.6 = 1.8 seconds, closing popups before each part, and heals only then.
    /// </summary>
    void Rest()
    {
        // Some gains open the board.
        for (int tries = 0; tries < 3; tries++)
        {
            UIManager.Instance.CloseAllPopups();
            _driver.Run(0.6f);
        }
        Hero.HealthSystem.RestoreFullHealth();
    }

    /// <summary>
    /// Three decimals hide the noise of recalculated floats: 1.30004 and 1.3 both read "1.3".
    /// </summary>
    static string[] Numbers() =>
        [
            .. Traces.Of(Hero, countsComponents: false).Select(trace => $"{trace.Name} {trace.Value:0.###}"),
            .. Enum.GetValues<BlessTag>()
                .Select(tag => $"lines of {tag} {KarmaRuntimeModifiers.GetBingoTagEfficiencyBonus(tag)}"),
            $"foes {KarmaManager.Instance.Enemies.Factors}",
            $"blow {Hero.normalAttack?.Name}",
        ];

    public sealed class PlainPrice : KarmaNegativeEffect;
}

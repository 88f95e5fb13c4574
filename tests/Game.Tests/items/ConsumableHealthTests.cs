/*
 * Checks that the saved bonus to the highest health is added to a hero once and goes when the
 * acquired cards are cleared.
 */
using Engine;
using Xunit;

public sealed class ConsumableHealthTests
{
    [Fact]
    public void Fruit_makes_every_hero_of_the_run_stronger_once()
    {
        using SavedGame game = new SavedGame().Load();
        game.Game.Add(GameDriver.SharedContent);
        var at = new SceneObject("Hero") { IsOn = false };
        Player hero = at.Add(new Player { data = new() { maxHp = 200 } });
        Bodies.Complete(at);
        at.IsOn = true;
        AttributeSystem stats = hero.AttributeSystem;
        stats.Initialize(hero);
        // Zero, negative and NaN bonuses have to be ignored, and applying the bonus four times
        // must not add up: 200 * 1.1 = 220.
        foreach (float percent in (float[])[0.1f, 0, -0.1f, float.NaN])
        {
            game.Save.AddConsumableMaxHpBonusPercent(percent);
            game.Save.ReapplyConsumableMaxHpBonus(hero);
        }
        Assert.Equal(220, stats.GetCalculateStat(StatType.Hp), 3);
        // Clearing shows in the hero's stats after the bonus is applied anew.
        game.Save.ClearAcquiredKarmaCards();
        game.Save.ReapplyConsumableMaxHpBonus(hero);
        Assert.Equal(200, stats.GetCalculateStat(StatType.Hp), 3);
    }
}

/*
 * Checks the note in the battle panel that explains a block or a condition when the hero first
 * meets it. Both tests open the canvases, set the game to a run and put a hero on the ground, then
 * hurt him and read the note while time passes.
 */
using Engine;
using Xunit;

/// <summary>A newcomer reads what a condition does to him when he suffers from it first.</summary>
public sealed class FirstSufferingTests
{
    const string Poisoned = "중독: 한동안 체력이 줄고 공격도 약해집니다!",
        Burning = "화상: 불이 꺼질 때까지 계속 아픕니다!";

    [Fact]
    public void The_first_hit_that_is_blocked_says_that_nothing_of_it_was_left()
    {
        using GameDriver ground = GameDriver.Start("ground");
        ground.Open<PopupCanvasManager>();
        Text words = ground.Open<FixedCanvasManager>().panels.battlePanelRoot.firstNote;
        GameManager.Instance.SetState(GameManager.GameState.InRun);
        Player hero = ground.Put<Player>("warrior", 0, 0);
        // Half of the hits are blocked, so the loop below strikes until the first block. Its check
        // comes before each hit and proves that unblocked ones bring no note.
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0.5f);
        bool isBlocked = false;
        hero.HealthSystem.OnBlocked += _ => isBlocked = true;
        while (!isBlocked)
        {
            Assert.False(words.IsActive);
            hero.HealthSystem.TakeDamage(new DamageInfo { DamageAmount = 1 });
            ground.Run(0.6f);
        }
        Assert.EndsWith("방어율: 방금 공격을 통째로 막았습니다!", words.Value);
    }

    [Fact]
    public void Each_condition_says_once_what_it_does_and_never_two_at_once()
    {
        using GameDriver ground = GameDriver.Start("ground");
        ground.Open<PopupCanvasManager>();
        Text words = ground.Open<FixedCanvasManager>().panels.battlePanelRoot.firstNote;
        GameManager.Instance.SetState(GameManager.GameState.InRun);
        Player hero = ground.Put<Player>("warrior", 0, 0);
        Enemy foe = ground.PutTarget(2, 2);
        // The same harm on an enemy must not show the note.
        Suffer(foe, StatusType.Burn);
        ground.Run(0.2f);
        Assert.False(words.IsActive);

        Suffer(hero, StatusType.Poison, StatusType.Burn);
        Assert.Equal([Poisoned, Burning], Read());
        // Both notes were read already, so suffering again must stay silent.
        Suffer(hero, StatusType.Poison, StatusType.Burn);
        Assert.Empty(Read());

        void Suffer(Character who, params StatusType[] harms)
        {
            foreach (StatusType harm in harms)
                who.ConditionHandler.AddEffect(harm, 0, foe, this);
        }

        List<string> Read()
        {
            var read = new List<string>();
            // Looks 80 times, a quarter second apart, for 20 seconds in all. A note that stays on
            // is added only once, since it equals the last one read.
            for (int i = 0; i < 80; i++)
            {
                ground.Run(0.25f);
                if (words.IsActive && read.LastOrDefault() != words.Value)
                    read.Add(words.Value);
            }
            return read;
        }
    }
}

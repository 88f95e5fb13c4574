/*
 * Starts the knight's stab by hand with his AI off, waits for the warning sound, and then checks
 * that the thunder fires unless his object has been switched off in between.
 */
using Engine;
using Xunit;

public sealed class VoidKnightTests : BossGround
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Thunder_follows_his_stab_unless_he_has_left(bool leaves)
    {
        var knight = Put<EnemyVoidKnight>("void-knight", 4, 6);
        Driver.PutImmortalHero(4, 1);
        knight.aiMachine.OnDisableAI();
        Driver.Run(10);
        List<string?> heard = Driver.Listen();
        Assert.True(knight.PerformAttackAction(knight.attacks.Single(attack => attack.animName == "Skill")));
        Driver.StepUntil(() => heard.Contains("bosses/voidThunderReady"), maxSeconds: 5);
        if (leaves)
            knight.Object.IsOn = false;
        Driver.Run(3);
        Assert.Equal(!leaves, heard.Contains("bosses/voidThunderFire"));
        // Distinct keeps first appearances in order, so this holds the sequence of raise, stab and
        // warning even if a sound repeats.
        Assert.Equal(
            ["bosses/voidRaise", "bosses/voidStab", "bosses/voidThunderReady"],
            heard.Where(name => name?.Contains("/void") == true).Distinct().Take(3)
        );
    }
}

/*
 * Presses a key in the weapon playground and compares the first attack that the hero spawns with
 * the list of weapons.
 */
using Engine;
using Xunit;

public sealed class PlaygroundWeaponsTests
{
    [Theory]
    [InlineData(Key.E, 0)]
    [InlineData(Key.F, 0)]
    [InlineData(Key.Q, -1)]
    public void Two_keys_throw_the_first_weapon_and_one_goes_back_to_the_last(Key key, int thrown)
    {
        using var driver = GameDriver.Start("weapons");
        driver.Run(0.1f); // The hero comes with the first step.
        AttackData[] weapons = driver.Find<PlaygroundWeapons>().weapons;
        List<AttackData> seen = [];
        GameManager.Instance.ActivePlayer.AttackSystem.OnModuleSpawned += (attack, _) => seen.Add(attack.Data);
        driver.Press(key);
        // Adding the length first turns -1 into the last index: with 5 weapons, 4 % 5 is 4.
        Assert.Equal(weapons[(thrown + weapons.Length) % weapons.Length], seen[0]);
    }
}

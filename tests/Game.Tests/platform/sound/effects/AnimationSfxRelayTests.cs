/*
 * Checks that AnimationSfxRelay plays a slot by its index and stays silent for an index outside
 * the list.
 */
using Audio.SFX;
using Engine;
using Xunit;

public sealed class AnimationSfxRelayTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start();

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// The relay has one slot, so 0 is its only valid index; -1 and 1 lie just outside and must
    /// pass without a sound or an exception.
    /// </summary>
    [Theory]
    [InlineData(-1, 0)]
    [InlineData(0, 1)]
    [InlineData(1, 0)]
    public void Only_a_place_with_a_slot_is_heard(int place, int sounds)
    {
        AnimationSfxRelay relay = new SceneObject("relay").Add(
            new AnimationSfxRelay
            {
                slots =
                [
                    new()
                    {
                        slotName = "kill",
                        sfxId = SfxId.World_BossKillFx,
                        play2D = true,
                    },
                ],
            }
        );
        relay.PlaySlotIndex(place);
        Assert.Equal(sounds, _driver.Find<SoundManager>().PlayingSfx);
    }
}

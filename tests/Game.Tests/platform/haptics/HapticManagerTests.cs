/*
 * Puts the test itself in the place of the haptic provider and compares the calls that
 * HapticManager makes on it.
 */
using Engine;
using Xunit;

public sealed class HapticManagerTests : IHapticProvider
{
    readonly List<string> _calls = [];

    [Fact]
    public void A_vibration_ends_the_one_before_and_a_player_can_do_without()
    {
        using var game = new Game(log: new TestLog());
        game.Add<IHapticProvider>(this);
        SaveLoadDataManager save = new SceneObject("Save").Add<SaveLoadDataManager>();
        HapticManager.Play(HapticType.Heavy);
        HapticManager.Play(HapticType.Light);
        save.Local.isVibrationOn = false;
        HapticManager.Play(HapticType.Pulse);
        // A Stop goes before each vibration. With the setting off, Pulse leaves no trace at all,
        // not even its Stop.
        Assert.Equal(["Stop", "Heavy", "Stop", "Light"], _calls);
    }

    bool IHapticProvider.IsSupported => true;

    void IHapticProvider.Play(HapticType type) => _calls.Add(type.ToString());

    /// <summary>
    /// Nothing is recorded here, so the test would not notice a continuous vibration.
    /// </summary>
    void IHapticProvider.PlayContinuous(float durationSeconds, float intensity, float sharpness) { }

    void IHapticProvider.Stop() => _calls.Add("Stop");
}

/*
 * Builds a picker from bare scene objects and steps through the vibrations with its buttons,
 * reading the name in its label after each press.
 */
using Engine;
using Xunit;

public sealed class HapticPickerControllerTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void The_picker_goes_round_all_vibrations()
    {
        var box = new SceneObject("Picker");
        Button Add(string name) => new SceneObject(name, box).Add(new Button());
        Text name = new SceneObject("name", box).Add(new Text());
        HapticPickerController picker = box.Add(
            new HapticPickerController
            {
                leftButton = Add("left"),
                rightButton = Add("right"),
                playButton = Add("play"),
                nameLabel = name,
            }
        );
        // Nothing was chosen before, so the picker stands at None. One step left wraps to the last
        // value, one step right wraps back.
        picker.leftButton.Press();
        Assert.Equal($"{Enum.GetValues<HapticType>()[^1]}", name.Value);
        picker.rightButton.Press();
        Assert.Equal("None", name.Value);
    }
}

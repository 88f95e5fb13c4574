/*
 * Two buttons move an index through the values of HapticType, and a third plays the chosen one.
 */
using Engine;

/// <summary>For developers: steps through all kinds of vibration and plays them.</summary>
public sealed class HapticPickerController : Component
{
    public required Button leftButton,
        rightButton,
        playButton;
    public required Text nameLabel;

    readonly HapticType[] _values = Enum.GetValues<HapticType>();
    int _index;

    protected override void Created()
    {
        leftButton.Clicked += () => Step(-1);
        rightButton.Clicked += () => Step(1);
        playButton.Clicked += () => Play(_values[_index]);
        nameLabel.Value = $"{_values[_index]}";
    }

    void Step(int way)
    {
        // Adding the length keeps the sum from going negative: with 5 values, a step back from 0
        // gives 4.
        _index = (_index + way + _values.Length) % _values.Length;
        nameLabel.Value = $"{_values[_index]}";
        Play(HapticType.Selection);
    }

    /// <summary>Stays still while None is chosen.</summary>
    void Play(HapticType kind)
    {
        // Tests the chosen kind, not the given one, so stepping onto None is silent too.
        if (_values[_index] != HapticType.None)
            HapticManager.Play(kind);
    }
}

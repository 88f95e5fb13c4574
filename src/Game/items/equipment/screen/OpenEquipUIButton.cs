using Engine;

/// <summary>
/// Lets the key E open the equipment wherever the button could be tapped, so not in a run, nor behind a cover, a lesson
/// or a popup.
/// </summary>
public sealed class OpenEquipUIButton : Component
{
    InputAction _open = null!; // Made in Created.

    Button Button => Object.Need<Button>();

    protected override void Created() => _open = Game.Of<Input>().Add(this, "equipment", Key.E);

    protected override void Update()
    {
        if (_open.WasPressed && Game.Of<Input>().Field is null && Button.IsInReach)
            Button.Press();
    }
}

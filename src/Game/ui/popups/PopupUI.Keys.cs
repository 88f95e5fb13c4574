using System.Numerics;
using Engine;

/// <summary>
/// What keys and game pads do on a popup. <see cref="KeyCursor"/> leads them well over most; overrides tell it more.
/// </summary>
public partial class PopupUI
{
    /// <summary>
    /// Where keys and game pads begin while the main button can't be pressed. With null, <see cref="KeyCursor"/>
    /// decides.
    /// </summary>
    public virtual Touchable? FirstForKeys => null;

    /// <summary>The button that keys are offered when the main button would spend something.</summary>
    public virtual Button? WayBackForKeys => closeButton;

    /// <summary>
    /// The first place to which keys carry a lifted element; null for the nearest one in that direction.
    /// </summary>
    public virtual Touchable? FirstPlaceForKeys(Touchable lifted, Vector2 way) => null;

    /// <summary>
    /// Whether the frame stays where keys have laid something down, instead of going to the main button.
    /// </summary>
    public virtual bool KeepsKeysWhereLaid => false;

    /// <summary>Whether keys need a second press to carry a lifted element to that place.</summary>
    public virtual bool IsDoubtfulForKeys(Touchable lifted, Touchable place) => false;

    /// <summary>Called when keys have led the frame to an element.</summary>
    public virtual void LookAt(Touchable element) { }

    /// <summary>Called when the confirming key finds the main button still locked.</summary>
    public virtual void RefuseKey() { }

    /// <summary>The main button, once keys could press it.</summary>
    internal Button? OfferedToKeys { get; set; }
}

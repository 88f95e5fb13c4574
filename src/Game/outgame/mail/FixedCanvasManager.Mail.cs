/*
 * Passes the visibility of the mail's red dot on to MailPin.
 */
using Engine;

public partial class FixedCanvasManager
{
    public void SetPostRedDotVisible(bool visible) => Game.Own<MailPin>().Show(visible);
}

/// <summary>
/// Tells players who walk through the camp by keyboard which key takes them to its buttons. They read it only once, and
/// not at all if they have found the key themselves.
/// </summary>
static class CampKeys
{
    const string Words = "camp.keys";
    const float Seconds = 5;

    public static void Tell()
    {
        if (CampUnlocks.Has(CampUnlock.WakeUp) && FirstNotes.IsNothingRead && ToldBefore.TryKeep(Words))
            PopupCanvasManager.Instance.ShowSystemMessageHere(Words, Seconds);
    }

    public static void Learn() => ToldBefore.TryKeep(Words);
}

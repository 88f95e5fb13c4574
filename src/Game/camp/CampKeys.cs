/// <summary>
/// Tells a player who walks through the camp with keys which one leads to its buttons. Once is enough, and whoever has
/// found out by himself needn't read it.
/// </summary>
static class CampKeys
{
    const string Words = "camp.keys";
    const float Seconds = 5;

    public static void Tell()
    {
        if (CampUnlocks.Has(CampUnlock.WakeUp) && FirstNotes.IsNothingRead && RewardUses.Shown.TryAdd(Words, 1))
            PopupCanvasManager.Instance.ShowSystemMessageHere(Words, Seconds);
    }

    public static void Learn() => RewardUses.Shown.TryAdd(Words, 1);
}

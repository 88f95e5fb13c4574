using Audio.SFX;
using Engine;

/// <summary>Shows a player's id in a short form, and copies it as a whole.</summary>
public static class PlayerId
{
    const int MostLetters = 16,
        FirstLetters = 8,
        LastLetters = 4;
    const float CopiedSeconds = 1.5f;

    public static string Short(string uid) =>
        uid.Length <= MostLetters ? uid : $"{uid[..FirstLetters]}...{uid[^LastLetters..]}";

    public static void Copy(string text)
    {
        Game.Of<IDesktop>().Clipboard = text;
        Sfx.Play(SfxId.UI_Click);
        PopupCanvasManager.Instance.ShowSystemMessageHere("profile_uid_copied", CopiedSeconds);
    }
}

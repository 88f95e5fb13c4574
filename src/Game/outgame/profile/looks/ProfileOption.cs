/// <summary>A head or a frame that can be chosen.</summary>
/// <param name="AcquisitionText">How a frame is won; empty for heads.</param>
public sealed record ProfileOption(ProfileOption.Category Kind, string Id, bool IsUnlocked, string AcquisitionText)
{
    public enum Category
    {
        Character = 0,
        Frame = 1,
    }

    public static List<ProfileOption> Frames() =>
        [
            .. ProfileFrameRegistry
                .GetFrameDisplayInfos()
                .Select(static frame => new ProfileOption(
                    Category.Frame,
                    frame.FrameId,
                    frame.IsUnlocked,
                    frame.UnlockConditionText
                )),
        ];

    /// <summary>Each hero in each of his looks.</summary>
    public static List<ProfileOption> Heads()
    {
        var heads = new List<ProfileOption>();
        foreach (PlayerType hero in ProfileAvatars.Offered)
        {
            int looks = DataManager.Instance.PlayerDB.GetPlayerByType(hero)!.GetSkinCount(); // Each hero has a record.
            for (int look = 0; look < looks; look++)
                heads.Add(new(Category.Character, ProfileAvatars.IdOf(hero, look), IsOwned(hero, look), ""));
        }
        return heads;
    }

    static bool IsOwned(PlayerType hero, int look)
    {
        CharacterProgressSave own = SaveLoadDataManager.Instance.GetCharacterProgress(hero);
        return own.isUnlocked && (look == 0 || own.unlockedSkinIndices.Contains(look));
    }
}

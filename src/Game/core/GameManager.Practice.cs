/// <summary>Heroes are tried in a room of their own.</summary>
public partial class GameManager
{
    public CharacterPractice Practice => field ??= new(this);

    public bool IsCharacterPracticeActive => Practice.IsActive;

    /// <param name="skinIndex">Shown also when it isn't won; -1 for the one that the player chose.</param>
    /// <param name="pickupBanner">The summons from which the hero was looked at.</param>
    public void RequestEnterCharacterPractice(
        PlayerType playerType,
        CharacterPracticeReturnTarget returnTarget,
        DimensionBannerData? pickupBanner,
        int skinIndex
    ) => Practice.RequestEnter(playerType, returnTarget, pickupBanner, skinIndex);

    public void RequestExitCharacterPractice() => Practice.RequestExit();

    public bool TryGetCharacterPracticeSkinIndex(PlayerType playerType, out int skinIndex) =>
        Practice.TryGetSkin(playerType, out skinIndex);
}

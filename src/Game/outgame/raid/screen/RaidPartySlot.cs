using Engine;

/// <summary>A stand on the wall: whoever fights from there, or the shadow of somebody.</summary>
public sealed class RaidPartySlot : Component
{
    public required Button button;
    public required WorldMapCharacterImageSet hero;
    public required Box plus, tier, grade;
    public required Text gradeText;

    PlayerType? _shown;

    public void Show(BorderBlockadeService.PartyMember? member)
    {
        (plus.Object.IsOn, hero.Object.IsOn, tier.Object.IsOn, grade.Object.IsOn) = (member is null, member is not null, member is not null, member is not null);
        bool isNews = member?.playerType != _shown && _shown is not null;
        _shown = member?.playerType;
        if (member is null) return;
        hero.Apply(member.playerType, member.skinIndex);
        CharacterCardVisuals.ApplyStarVisuals(tier.Object, DataManager.InstanceOrNone?.PlayerDB?.GetPlayerByType(member.playerType)?.starGrade ?? 0);
        gradeText.Value = $"{Math.Max(0, SaveLoadDataManager.InstanceOrNone?.Server.characterProgress.Find(one => one.type == member.playerType && one.isUnlocked)?.breakthroughLevel ?? 0)}";
        if (isNews) Land();
    }

    /// <summary>He jumps onto his stand.</summary>
    void Land()
    {
        const float Height = 90, Seconds = 0.3f;
        if (hero.Object.Get<Box>() is not { } box) return;
        Game.Tweens.Kill(box);
        Game.Tweens.Run(box.Object, Seconds, part => box.Shift = new(0, Height * 4 * part * (1 - part))).InRealTime().OnCompleted(() => box.Shift = default);
    }
}

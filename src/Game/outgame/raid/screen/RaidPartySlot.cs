using System.Numerics;
using Engine;

/// <summary>A place for a hero on the wall, with its hero or a plus sign.</summary>
public sealed class RaidPartySlot : Component
{
    public const float LeapSeconds = 0.4f;

    public required Button button;
    public required WorldMapCharacterImageSet hero;
    public required Box plus,
        tier,
        grade;
    public required Text gradeText;

    PlayerType? _shown;

    /// <summary>
    /// Whether this place was already shown since the window was opened. Only then does a new hero jump in.
    /// </summary>
    bool _isSeen;

    Box Place => hero.Object.Need<Box>();

    public void Show(BorderBlockadeService.PartyMember? member)
    {
        plus.Object.IsOn = member is null;
        hero.Object.IsOn = member is not null;
        tier.Object.IsOn = member is not null;
        grade.Object.IsOn = member is not null;
        bool isNew = _isSeen && member?.playerType != _shown;
        _isSeen = true;
        _shown = member?.playerType;
        if (member is null)
            return;
        hero.Apply(member.playerType, member.skinIndex);
        CharacterCardVisuals.ApplyStarVisuals(
            tier.Object,
            DataManager.Instance.PlayerDB.GetStarGrade(member.playerType)
        );
        CharacterProgressSave own = SaveLoadDataManager.Instance.GetCharacterProgress(member.playerType);
        gradeText.Value = $"{(own.isUnlocked ? own.breakthroughLevel : 0)}";
        if (isNew)
            Land();
    }

    public void Leap()
    {
        const float Far = 420,
            Height = 260,
            Smaller = 0.45f;
        Rest();
        Move(LeapSeconds, part =>
        {
            Place.Shift = new(0, Far * part + Height * 4 * part * (1 - part));
            hero.Object.LocalScale = new(1 - Smaller * part);
        });
    }

    /// <summary>Puts the hero back into his place.</summary>
    public void Rest()
    {
        Game.Tweens.Kill(hero.Object);
        Place.Shift = default;
        hero.Object.LocalScale = Vector2.One;
    }

    protected override void Disabled()
    {
        _isSeen = false;
        Rest();
    }

    /// <summary>Lets the hero jump into his place.</summary>
    void Land()
    {
        const float Height = 90,
            Seconds = 0.3f;
        Rest();
        Move(Seconds, part => Place.Shift = new(0, Height * 4 * part * (1 - part)));
    }

    void Move(float seconds, Action<float> show) => Game.Tweens.Run(hero.Object, seconds, show).InRealTime();
}

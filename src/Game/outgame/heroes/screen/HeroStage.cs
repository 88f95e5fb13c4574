using System.Numerics;
using Engine;

/// <summary>
/// The stage on which the selected hero steps into the light. One who isn't won yet is only a shadow before the moon.
/// </summary>
public sealed class HeroStage : Component
{
    const float DarkSeconds = 0.1f,
        HopSeconds = 0.2f,
        HopHeight = 70,
        HopWidth = 90,
        RiseSeconds = 0.5f;

    public required WorldMapCharacterImageSet previewCharacterImageSet;
    public required Text subNameText,
        nameText;
    public required Box moon,
        beam,
        gleams;

    /// <summary>
    /// The shadow is seen through a window (the shade). When the hero is won, it closes from the feet upwards.
    /// </summary>
    public required Image shadow;
    public required Box shade;
    public required HeroLamp[] lamps;

    PlayerData? _shown;
    bool _wasWon;

    /// <summary>Raised with the number of the lamp, from 0.</summary>
    public event Action<int>? LampTapped;

    /// <param name="skin">The look in which the hero is shown.</param>
    public void Show(PlayerData hero, int skin, bool isWon, int breakthrough)
    {
        previewCharacterImageSet.Apply(hero.playerType, skin);
        previewCharacterImageSet.figure.Object.IsOn &= isWon;
        shadow.picture = hero.GetIllustration(skin);
        bool isSame = hero == _shown,
            isJustWon = isSame && isWon && !_wasWon;
        _shown = hero;
        _wasWon = isWon;
        ShowLamps(breakthrough);
        // The screen refreshes often, which must not interrupt the hero's entrance.
        if (isSame && !isJustWon && Game.Tweens.Has(this))
            return;
        Game.Tweens.Kill(this);
        previewCharacterImageSet.figure.Object.Need<Box>().Shift = Vector2.Zero;
        previewCharacterImageSet.figure.tint = Color.White;
        shade.Shift = Vector2.Zero;
        shadow.Object.Need<Box>().Shift = Vector2.Zero;
        SetLight(isWon);
        if (isJustWon)
            Rise();
        else if (!isSame && IsActive)
            HopIn(isWon);
    }

    public void ShowName(CharacterInfoEntry entry, int breakthrough)
    {
        CharacterSubNameLocalization.ApplyTo(subNameText, entry, breakthrough);
        nameText.Show(entry.displayName);
    }

    protected override void Created()
    {
        for (int i = 0; i < lamps.Length; i++)
        {
            int lamp = i;
            lamps[i].button.Clicked += () => LampTapped?.Invoke(lamp);
        }
    }

    /// <summary>Forgets the hero, so that he steps in anew the next time.</summary>
    protected override void Disabled()
    {
        Game.Tweens.Kill(this);
        _shown = null;
    }

    void ShowLamps(int breakthrough)
    {
        for (int i = 0; i < lamps.Length; i++)
            lamps[i].Show(i < breakthrough, i == breakthrough && _wasWon);
    }

    void SetLight(bool isWon)
    {
        moon.Object.IsOn = shade.Object.IsOn = !isWon;
        beam.Object.IsOn = gleams.Object.IsOn = isWon;
    }

    void HopIn(bool isWon)
    {
        FigureImage figure = previewCharacterImageSet.figure;
        Box box = (isWon ? figure.Object : shadow.Object).Need<Box>();
        Vector2 from = new(HopWidth, 0);
        box.Shift = from;
        figure.tint = Color.White.WithAlpha(0);
        if (isWon)
            beam.Object.IsOn = false;
        Game.Tweens.Run(
                this,
                HopSeconds,
                part =>
                {
                    figure.tint = Color.White.WithAlpha(Math.Min(1, part * 3));
                    box.Shift = from * (1 - part) + new Vector2(0, 4 * HopHeight * part * (1 - part));
                },
                () => beam.Object.IsOn = isWon
            )
            .With(Ease.Linear)
            .After(DarkSeconds)
            .InRealTime();
    }

    /// <summary>Lets the hero's colours rise from his feet.</summary>
    void Rise()
    {
        shade.Object.IsOn = true;
        Box box = shadow.Object.Need<Box>();
        float height = shade.size.Y;
        Game.Tweens.Run(this, RiseSeconds, part =>
            {
                shade.Shift = new(0, height * part);
                box.Shift = -shade.Shift;
            })
            .With(Ease.Linear)
            .InRealTime()
            .OnCompleted(() => shade.Object.IsOn = false);
    }
}

using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// One line of a stone: an option that it has rolled, an empty place, or how far it is to the next rarity.
/// </summary>
public sealed class StoneSubOptionRowUI : Component
{
    public required Image background,
        gradeIcon;
    public required Text statText,
        valueText;

    /// <summary>Where the name stands when it is a sentence, which needs the room of name and value.</summary>
    public required Spot sentenceAt;
    public required Vector2 sentenceSize;

    /// <summary>Seen in a line without an option.</summary>
    public required SceneObject lockMarker;

    /// <summary>Left out in rows that only show options.</summary>
    public StoneProgress? progress;

    /// <summary>Left out in rows whose options can't be locked.</summary>
    public Button? optionLockButton;
    public Image? optionLockIcon;
    public Picture? lockedSprite,
        unlockedSprite;
    public SceneObject? cover;

    /// <summary>By the option's own rarity, from common on.</summary>
    public required Picture[] gradeSprites,
        backgroundSprites;

    /// <summary>Also raised when another option is filled in and opens the lock.</summary>
    public event Action? OptionLockChanged;

    (Spot At, Vector2 Size)? _usual;

    /// <summary>Lets a new line appear. The small rows of the table have none.</summary>
    public StoneLineFire Fire => Object.Need<StoneLineFire>();

    public bool HasOption { get; private set; }
    public bool IsOptionLocked { get; private set; }

    /// <param name="enableOptionLock">The option can be locked, and is open at first.</param>
    public void BindFilled(StoneSubOption option, bool enableOptionLock)
    {
        int grade = Math.Clamp((int)option.optionRarity, 0, gradeSprites.Length - 1);
        bool isSentence = StoneSubOptionPool.EffectOf(option.optionKey) is { NamesAmount: true };
        Show(hasOption: true);
        (background.picture, gradeIcon.picture) = (backgroundSprites[grade], gradeSprites[grade]);
        statText.Object.IsOn = true;
        valueText.Object.IsOn = !isSentence;
        statText.WriteBy(() => StoneWords.NameOf(option));
        valueText.Value = StoneWords.AmountOf(option);
        Box name = statText.Object.Need<Box>();
        _usual ??= (name.at, name.size);
        (name.at, name.size) = isSentence ? (sentenceAt, sentenceSize) : _usual.Value;
        if (enableOptionLock)
            SetOptionLocked(false);
        else
            // No player has opened the lock, so the event isn't raised.
            IsOptionLocked = false;
        ShowLock(enableOptionLock);
    }

    public void BindLocked() => Show(hasOption: false);

    public void BindPromoteProgress(int currentRerollCount, int threshold)
    {
        Show(hasOption: false);
        lockMarker.IsOn = false;
        progress!.Object.IsOn = true; // Only rows with a bar are told of it.
        progress.Set(Math.Max(0, currentRerollCount), threshold);
    }

    public void BindHidden()
    {
        Show(hasOption: false);
        Object.IsOn = false;
    }

    public void SetOptionLocked(bool locked)
    {
        locked &= HasOption;
        bool isNew = IsOptionLocked != locked;
        IsOptionLocked = locked;
        optionLockIcon!.picture = locked ? lockedSprite : unlockedSprite; // Only rows with a lock are told of it.
        if (isNew)
            OptionLockChanged?.Invoke();
    }

    /// <summary>Dims a line that stays as it was.</summary>
    public void SetCoverVisible(bool visible)
    {
        if (cover is not null)
            cover.IsOn = visible && HasOption;
    }

    protected override void Created()
    {
        if (optionLockButton is null)
            return;
        optionLockButton.Authored += () =>
        {
            if (!HasOption)
                return;
            SetOptionLocked(!IsOptionLocked);
            Sfx.Play(SfxId.UI_Toggle);
        };
    }

    void Show(bool hasOption)
    {
        HasOption = hasOption;
        Object.IsOn = true;
        background.Object.IsOn = gradeIcon.Object.IsOn = hasOption;
        lockMarker.IsOn = !hasOption;
        if (progress is not null)
            progress.Object.IsOn = false;
        SetCoverVisible(false);
        Object.Get<StoneLineFire>()?.Rest();
        if (hasOption)
            return;
        statText.Object.IsOn = valueText.Object.IsOn = false;
        IsOptionLocked = false;
        ShowLock(isOffered: false);
    }

    void ShowLock(bool isOffered)
    {
        if (optionLockButton is not null)
            optionLockButton.Object.IsOn = isOffered;
    }
}

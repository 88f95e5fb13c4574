using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// A row of karma cards. One lies in front, whole and glowing; a swipe, a tap or a key brings another one there. An
/// offer ends with the skip card, which stands for taking none and has a slot of its own. This class lays the cards and
/// shows them; <see cref="CardRowMotion"/> moves them.
/// </summary>
public sealed partial class KarmaChoiceUIController : Touchable
{
    public const string SkipCardPivotName = "CardPivot (Skip)";

    /// <summary>In cards: one that lies farther from the front doesn't glow.</summary>
    const float GlowReach = 0.3f;

    /// <summary>In cards from the middle: there the edge of a narrow window cuts the skip card.</summary>
    const int PlaceAtEdge = 2;

    public required ChoiceCard[] cards;
    public required Picture tier1CardBackground,
        tier2CardBackground,
        tier3CardBackground;
    public float transitionDuration = 0.25f;
    public Ease transitionCurve = Ease.InOutQuad;

    /// <summary>In canvas units, like the spacing.</summary>
    public float swipeThreshold = 50;
    public float focusedScale = 1,
        unfocusedScale = 0.8f,
        unfocusedAlpha = 0.45f,
        cardSpacing = 400;

    /// <summary>
    /// Replace the values above in a window with that much room on each side of the canvas; 0 replaces nothing.
    /// </summary>
    public float wideUnfocusedScale,
        wideCardSpacing,
        wideRoom = 400;

    /// <summary>
    /// In such a window all cards have room. They stay where they are then, and the one in front is only larger.
    /// </summary>
    public bool wideStandsStill;

    /// <summary>Shines behind the card in front.</summary>
    public Box? light;

    /// <summary>
    /// How many cards are seen on each side of the one in front. More could hide what stands beside the row.
    /// </summary>
    public float mostBeside = 100;

    readonly List<ChoiceCard> _activeCards = [];
    ChoiceCard? _focusedCard;

    bool _isWide;

    public event Action<KarmaChoiceData>? OnChoiceFocused,
        OnChoiceSelected;

    /// <summary>An empty record when no card is in front.</summary>
    public KarmaChoiceData CurrentChoice => _focusedCard?.Data ?? default;
    public ChoiceCard? FocusedCard => _focusedCard;
    public IReadOnlyList<ChoiceCard> ActiveCards => _activeCards;

    /// <summary>Whether the skip card lies in front, or is on its way there.</summary>
    public bool IsSkipNext => SkipCard is { } skip && skip.CardIndex == Motion.Goal;
    public bool IsSkipPresentationRunning => SkipPresentation.IsRunning;

    /// <summary>
    /// From 0 to 1: how clearly to show a small sign that stands for the skip card, because the card itself has no room
    /// for its words.
    /// </summary>
    public float UnreadWay => SkipPresentation.Alpha * CutSkipCard;

    /// <summary>From 0 to 1: how near the skip card lies to the edge that cuts its words.</summary>
    float CutSkipCard =>
        SkipCard is { wayWords.alpha: < 1 } skip
            ? Math.Max(0, 1 - Math.Abs(skip.CardIndex - Motion.Position - PlaceAtEdge))
            : 0;

    internal float Spacing => _isWide && wideCardSpacing > 0 ? wideCardSpacing : cardSpacing;
    internal ChoiceCard? SkipCard => _activeCards.Find(IsSkipSlot);
    internal LastCardClick LastClick => field ??= new(Clock);
    CardRowMotion Motion => field ??= new(this);
    SkipCardPresentation SkipPresentation => field ??= new(this);

    /// <summary>Makes sure that there are slots for that many cards.</summary>
    public void ReserveCards(int count, Template card)
    {
        while (cards.Length < count)
            cards = [.. cards, card.Copy(Object).Need<ChoiceCard>()];
    }

    /// <summary>Updates what the cards say, and leaves the row where it is.</summary>
    public void Rebind(IReadOnlyList<KarmaChoiceData> choices)
    {
        if (choices.Count != _activeCards.Count)
            ShowChoices(choices);
        else
            foreach (ChoiceCard card in _activeCards)
                card.Bind(choices[card.CardIndex]);
    }

    /// <summary>Lays the cards into the row. Those for which there is no slot are left out.</summary>
    /// <param name="front">The place of the card that lies in front at first; by default the middle one.</param>
    public void ShowChoices(IEnumerable<KarmaChoiceData> choices, int? front = null)
    {
        ResetInteractionState();
        SkipPresentation.Stop();
        _isWide = WhenWide.IsWide(Game.Screens, wideRoom);
        _activeCards.Clear();
        foreach (ChoiceCard card in cards)
            card.Object.IsOn = false;
        KarmaChoiceData? skip = null;
        using IEnumerator<ChoiceCard> free = cards.Where(card => !IsSkipSlot(card)).GetEnumerator();
        foreach (KarmaChoiceData choice in choices)
            if (KarmaManager.IsSkipKarmaChoice(choice))
                skip = choice;
            else if (free.MoveNext())
                Lay(free.Current, choice);
        if (skip is { } last)
            Lay(cards.First(IsSkipSlot), last);
        if (_activeCards.Count == 0)
            return;
        Motion.Begin(front ?? (_activeCards.Count - 1) / 2);
        Focus(Motion.Goal);
        UpdateCards();
    }

    /// <summary>Stops the row, and leaves no card in front.</summary>
    public void ResetInteractionState()
    {
        HoldStill();
        _focusedCard = null;
        LastClick.Forget();
    }

    /// <summary>Stops the row, and leaves the card in front there.</summary>
    public void HoldStill() => Motion.Stop();

    /// <summary>
    /// Selects the card in front. While the row still moves, the player means the one that he has just called.
    /// </summary>
    public void SelectCurrent()
    {
        if (_focusedCard is null)
            return;
        if (!Motion.IsDragged)
            Focus(Motion.Goal);
        OnChoiceSelected?.Invoke(CurrentChoice);
    }

    /// <summary>Brings the neighbour to the front: the left one for -1, the right one for 1.</summary>
    public void Move(int by)
    {
        if (_activeCards.Count > 1 && !Motion.IsDragged)
            Motion.GoTo(Motion.Goal + by);
    }

    /// <summary>Turns the cards to their faces, one after the other.</summary>
    public void TurnCardsOver(float afterSeconds)
    {
        const float SecondsBetween = 0.17f;
        foreach (ChoiceCard card in _activeCards)
            if (!IsSkipSlot(card))
                card.TurnOver(afterSeconds + card.CardIndex * SecondsBetween);
    }

    public void TurnCardsAway()
    {
        foreach (ChoiceCard card in _activeCards)
            if (!IsSkipSlot(card))
                card.TurnAway();
    }

    public void PrepareSkipCardHiddenForPresentation() => SkipPresentation.Hide();

    /// <inheritdoc cref="SkipCardPresentation.PlayAtOpening"/>
    public void PlaySkipCardOpenPresentation(Component runner) => SkipPresentation.PlayAtOpening(runner);

    /// <inheritdoc cref="SkipCardPresentation.PlayAtOpening"/>
    public void PlaySkipCardRerollPresentation(Component runner) => SkipPresentation.PlayAtReroll(runner);

    /// <summary>Places all cards. The farther one lies from the front, the smaller and dimmer it is.</summary>
    internal void UpdateCards()
    {
        float middle = _isWide && wideStandsStill ? Motion.First : Motion.Position;
        foreach (ChoiceCard card in _activeCards)
        {
            float distance = Math.Abs(card.CardIndex - Motion.Position),
                aside = Math.Min(distance, 1);
            card.Object.Need<Box>().Shift = new((card.CardIndex - middle) * Spacing, 0);
            card.Object.LocalScale = new(
                float.Lerp(focusedScale, _isWide && wideUnfocusedScale > 0 ? wideUnfocusedScale : unfocusedScale, aside)
            );
            card.canvasGroup.alpha =
                float.Lerp(1, unfocusedAlpha, aside)
                * (IsSkipSlot(card) ? SkipPresentation.Alpha : 1)
                * Math.Clamp(mostBeside + 1 - distance, 0, 1);
            card.glowImage.tint = card.glowImage.tint.WithAlpha(
                KarmaCardTierVisuals.GlowMaxAlpha * Math.Max(0, 1 - aside / GlowReach)
            );
            card.Object.Place = 0;
        }
        _focusedCard?.Object.Place = int.MaxValue;
        light?.Shift = new((Motion.Position - middle) * Spacing * Object.LocalScale.X, 0);
    }

    /// <param name="dataFallback">Shown when the effect is unknown or has no description.</param>
    /// <param name="remainingFloors">
    /// Added to the text unless it is 0. An effect that strikes only once has no floors to show.
    /// </param>
    public static void BindEffectDescriptionToLabel(
        Text label,
        KarmaCardEffect? effect,
        string? dataFallback,
        int remainingFloors
    ) =>
        label.WriteBy(() =>
            KarmaDescriptionSuffix.Compose(
                effect?.GetDescription() is { Length: > 0 } description ? description : dataFallback,
                KarmaDescriptionSuffix.Duration(effect?.ReapplyOnRespawn == false ? 0 : remainingFloors)
            )
        );

    public override bool TakesPresses => false;

    public override bool TakesDrag(Vector2 way) => _activeCards.Count > 1 && Math.Abs(way.X) > Math.Abs(way.Y);

    protected override void DragBegan(Pointer pointer) => Motion.BeginDrag(pointer);

    protected override void Drag(Pointer pointer) => Motion.Drag(pointer);

    protected override void DragEnded(Pointer pointer) => Motion.EndDrag(pointer);

    protected override bool Wheel(Vector2 notches) =>
        _activeCards.Count > 1 && !Motion.IsDragged && Motion.Roll(notches);

    protected override void LateUpdate()
    {
        if (SkipCard is { } skip)
            HideWordsThatAreCut(skip);
        if (WhenWide.IsWide(Game.Screens, wideRoom) == _isWide)
            return;
        _isWide = !_isWide;
        UpdateCards();
    }

    protected override void Enabled()
    {
        Input input = Game.Of<Input>();
        input.PointerDown += LastClick.Follow;
        input.PointerMoved += LastClick.Follow;
    }

    protected override void Disabled()
    {
        Input input = Game.Of<Input>();
        input.PointerDown -= LastClick.Follow;
        input.PointerMoved -= LastClick.Follow;
        SkipPresentation.Stop();
    }

    /// <summary>Shows the words of the skip card only where the edge of the window doesn't cut them.</summary>
    void HideWordsThatAreCut(ChoiceCard skip)
    {
        float wordsEnd = skip.wayWords.Object.Need<Box>().AreaOnCanvas.Most.X;
        skip.wayWords.alpha = wordsEnd <= Game.Screens.Window.Most.X ? 1 : 0;
        Image wing = skip.way.Object.Need<Image>();
        wing.tint = wing.tint.WithAlpha(_isWide ? 1 : 1 - CutSkipCard);
    }

    static bool IsSkipSlot(ChoiceCard card) => card.Name == SkipCardPivotName;

    void Lay(ChoiceCard card, in KarmaChoiceData choice)
    {
        card.Object.IsOn = true;
        card.Initialize(HandleCardClicked, _activeCards.Count);
        card.Bind(choice);
        if (!IsSkipSlot(card))
            KarmaCardTierVisuals.Apply(
                card.bgImage,
                card.glowImage,
                card.lineImage,
                card.swordLeftImage,
                card.swordRightImage,
                choice.grade,
                tier1CardBackground,
                tier2CardBackground,
                tier3CardBackground
            );
        _activeCards.Add(card);
    }

    void HandleCardClicked(ChoiceCard card)
    {
        if (Motion.IsDragged || _activeCards.Count < 2)
            return;
        ChoiceCard meant = IsMeantForLastCard ? _activeCards[Motion.Goal] : card;
        if (meant == _focusedCard)
        {
            LastClick.Renew();
            OnChoiceSelected?.Invoke(meant.Data);
            Motion.NodWith(meant);
            return;
        }
        Motion.GoTo(meant.CardIndex);
        LastClick.Remember();
    }

    /// <summary>
    /// Whether a click is still meant for the card that was clicked before, though another has come to lie there. That
    /// is so for quick clicks; slow ones go through the cards one by one. A row without a skip card offers nothing, so
    /// any click there goes on.
    /// </summary>
    bool IsMeantForLastCard => SkipCard is not null && LastClick.IsInSamePlace && LastClick.WasJustNow;

    /// <summary>Tells which card lies in front. The first one of a new row comes without a sound.</summary>
    internal void Focus(int index)
    {
        ChoiceCard card = _activeCards[index];
        if (card == _focusedCard)
            return;
        if (_focusedCard is not null)
            Sfx.PlayUI(SfxId.UI_KarmaCardFocus);
        _focusedCard = card;
        OnChoiceFocused?.Invoke(card.Data);
    }
}

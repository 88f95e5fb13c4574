using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// The row of karma cards. One lies in front, whole and glowing; a swipe, a tap or a key brings another one there. The
/// way past the cards lies at its end, in the slot named after it.
/// </summary>
public sealed partial class KarmaChoiceUIController : Touchable
{
    public const string SkipCardPivotName = "CardPivot (Skip)";

    /// <summary>In spacings from the middle, beyond which a card no longer glows.</summary>
    const float GlowReach = 0.3f;

    /// <summary>In spacings from the middle: the next card lies at 1.</summary>
    const int PlaceAtEdge = 2;

    const float NodSeconds = 0.2f,
        Nod = 0.04f,
        LeanSeconds = 0.3f;

    /// <summary>In spacings.</summary>
    const float Lean = 0.2f;

    /// <summary>In canvas units: presses that are nearer lie in the same place.</summary>
    const float SamePlace = 40;

    /// <summary>Who takes longer for his next click has seen which card lies there now.</summary>
    const float HasteSeconds = 0.8f;

    public required ChoiceCard[] cards;
    public required Picture tier1CardBackground,
        tier2CardBackground,
        tier3CardBackground;
    public float transitionDuration = 0.25f;
    public Ease transitionCurve = Ease.InOutQuad;

    /// <summary>In canvas units, as the spacing.</summary>
    public float swipeThreshold = 50;
    public float focusedScale = 1,
        unfocusedScale = 0.8f,
        unfocusedAlpha = 0.45f,
        cardSpacing = 400;

    /// <summary>
    /// Replace those above in a window that leaves <see cref="wideRoom"/> on each side; 0 replaces nothing.
    /// </summary>
    public float wideUnfocusedScale,
        wideCardSpacing,
        wideRoom = 400;

    /// <summary>
    /// How many cards are seen on each side of the one in front. More could hide what stands beside the row.
    /// </summary>
    public float mostBeside = 100;

    readonly List<ChoiceCard> _activeCards = [];
    ChoiceCard? _focusedCard;
    Tween? _snap;
    float _virtualScrollPos,
        _targetScrollPos,
        _dragStartPos,
        _dragStartScrollPos;
    bool _dragging,
        _isWide,
        _hasLeaned;
    Vector2 _pointedAt;

    /// <summary>
    /// Where the player has clicked on the card that came to the front; null once he points elsewhere.
    /// </summary>
    Vector2? _calledFrom;
    double _calledAt;

    public event Action<KarmaChoiceData>? OnChoiceFocused,
        OnChoiceSelected;

    /// <summary>An empty record when none is in front.</summary>
    public KarmaChoiceData CurrentChoice => _focusedCard?.Data ?? default;
    public ChoiceCard? FocusedCard => _focusedCard;
    public IReadOnlyList<ChoiceCard> ActiveCards => _activeCards;
    public bool IsSkipPresentationRunning => Way.IsRunning;

    /// <summary>
    /// How clearly a small sign is seen that stands for the way past the cards: from 0 to 1, where its card has no room
    /// for its words.
    /// </summary>
    public float UnreadWay => Way.Alpha * WayAtEdge;

    float WayAtEdge =>
        SkipCard is { wayWords.alpha: < 1 } skip
            ? Math.Max(0, 1 - Math.Abs(skip.CardIndex + _virtualScrollPos / Spacing - PlaceAtEdge))
            : 0;

    float Spacing => _isWide && wideCardSpacing > 0 ? wideCardSpacing : cardSpacing;

    internal ChoiceCard? SkipCard => _activeCards.Find(IsSkipSlot);
    SkipCardPresentation Way => field ??= new(this);

    /// <summary>Adds slots until there is one for each of so many cards.</summary>
    public void ReserveCards(int count, Template card)
    {
        while (cards.Length < count)
            cards = [.. cards, card.Copy(Object).Need<ChoiceCard>()];
    }

    /// <summary>Writes the cards anew, and leaves the row where it is.</summary>
    public void Rebind(IReadOnlyList<KarmaChoiceData> choices)
    {
        if (choices.Count != _activeCards.Count)
            ShowChoices(choices);
        else
            foreach (ChoiceCard card in _activeCards)
                card.Bind(choices[card.CardIndex]);
    }

    /// <summary>Lays the cards into the row. Those for which there is no slot are left out.</summary>
    /// <param name="front">The place of the card that is in front at first; left out, the middle one.</param>
    public void ShowChoices(IEnumerable<KarmaChoiceData> choices, int? front = null)
    {
        ResetInteractionState();
        Way.Stop();
        _isWide = WhenWide.IsWide(Game.Screens, wideRoom);
        _activeCards.Clear();
        foreach (ChoiceCard card in cards)
            card.Object.IsOn = false;
        KarmaChoiceData? way = null;
        using IEnumerator<ChoiceCard> free = cards.Where(card => !IsSkipSlot(card)).GetEnumerator();
        foreach (KarmaChoiceData choice in choices)
            if (KarmaManager.IsSkipKarmaChoice(choice))
                way = choice;
            else if (free.MoveNext())
                Lay(free.Current, choice);
        if (way is { } last)
            Lay(cards.First(IsSkipSlot), last);
        if (_activeCards.Count == 0)
            return;
        int middle = front ?? (_activeCards.Count - 1) / 2;
        _virtualScrollPos = _targetScrollPos = -Spacing * middle;
        SetFocusedIndex(middle, playSound: false);
        UpdateCards();
    }

    /// <summary>Stops the row, and leaves no card in front.</summary>
    public void ResetInteractionState()
    {
        HoldStill();
        _focusedCard = null;
        _calledFrom = null;
        _hasLeaned = false;
    }

    /// <summary>Stops the row, and leaves the card in front there.</summary>
    public void HoldStill()
    {
        _dragging = false;
        _snap?.Kill();
    }

    public void SelectCurrent()
    {
        if (_focusedCard is { } card)
            OnChoiceSelected?.Invoke(card.Data);
    }

    /// <summary>
    /// Brings the neighbour to the front: the left one for -1, the right one for 1. Towards the way past the cards the
    /// row only leans at the first step, or whoever steps on and on would give all of them away.
    /// </summary>
    public void Move(int by)
    {
        if (_activeCards.Count < 2 || _dragging)
            return;
        int next = Nearest(_targetScrollPos) + by;
        if (next != SkipCard?.CardIndex || _hasLeaned)
            SnapToIndex(next);
        // While the row still moves, nobody would see it lean.
        else if (_snap is not { HasEnded: false })
            LeanOver(by);
    }

    /// <summary>Turns the cards to their faces, one after the other.</summary>
    public void TurnCardsOver(float afterSeconds, float secondsBetween)
    {
        foreach (ChoiceCard card in _activeCards)
            if (!IsSkipSlot(card))
                card.TurnOver(afterSeconds + card.CardIndex * secondsBetween);
    }

    public void TurnCardsAway()
    {
        foreach (ChoiceCard card in _activeCards)
            if (!IsSkipSlot(card))
                card.TurnAway();
    }

    public void PrepareSkipCardHiddenForPresentation() => Way.Hide();

    /// <inheritdoc cref="SkipCardPresentation.PlayAtOpening"/>
    public void PlaySkipCardOpenPresentation(Component runner) => Way.PlayAtOpening(runner);

    /// <inheritdoc cref="SkipCardPresentation.PlayAtOpening"/>
    public void PlaySkipCardRerollPresentation(Component runner) => Way.PlayAtReroll(runner);

    /// <summary>Shows each card as its distance from the middle asks for.</summary>
    internal void UpdateCards()
    {
        foreach (ChoiceCard card in _activeCards)
        {
            float x = Spacing * card.CardIndex + _virtualScrollPos,
                far = Math.Clamp(Math.Abs(x) / Spacing, 0, 1);
            card.Object.Need<Box>().Shift = new(x, 0);
            card.Object.LocalScale = new(
                float.Lerp(focusedScale, _isWide && wideUnfocusedScale > 0 ? wideUnfocusedScale : unfocusedScale, far)
            );
            card.canvasGroup.alpha =
                float.Lerp(1, unfocusedAlpha, far)
                * (IsSkipSlot(card) ? Way.Alpha : 1)
                * Math.Clamp(mostBeside + 1 - Math.Abs(x) / Spacing, 0, 1);
            card.glowImage.tint = card.glowImage.tint.WithAlpha(
                KarmaCardTierVisuals.GlowMaxAlpha * Math.Max(0, 1 - far / GlowReach)
            );
            card.Object.Place = 0;
        }
        _focusedCard?.Object.Place = int.MaxValue;
    }

    /// <param name="dataFallback">Shown when the effect is unknown, or can't tell what it does.</param>
    /// <param name="remainingFloors">0 says nothing about an end. Neither does what strikes only once.</param>
    public static void BindEffectDescriptionToLabel(
        Text label,
        KarmaCardEffect? effect,
        string? dataFallback,
        int remainingFloors
    ) =>
        label.WriteBy(() =>
        {
            string? description = null;
            try
            {
                description = effect?.GetDescription();
            }
            catch (FormatException problem)
            {
                Log.Warning(
                    $"[KarmaChoiceUI] effect description format failed id={effect?.EffectId}: {problem.Message}"
                );
            }
            return KarmaDescriptionSuffix.Compose(
                string.IsNullOrEmpty(description) ? dataFallback : description,
                KarmaDescriptionSuffix.Duration(effect?.ReapplyOnRespawn == false ? 0 : remainingFloors)
            );
        });

    public override bool TakesPresses => false;

    public override bool TakesDrag(Vector2 way) => _activeCards.Count > 1 && Math.Abs(way.X) > Math.Abs(way.Y);

    protected override void DragBegan(Pointer pointer)
    {
        _snap?.Kill();
        _dragging = true;
        (_dragStartPos, _dragStartScrollPos) = (pointer.Position.X - pointer.Moved.X, _virtualScrollPos);
    }

    protected override void Drag(Pointer pointer)
    {
        if (_dragging)
            ScrollTo(_dragStartScrollPos + (pointer.Position.X - _dragStartPos) / Object.ToWorld.M11);
    }

    protected override void DragEnded(Pointer pointer)
    {
        if (!_dragging)
            return;
        _dragging = false;
        float way = pointer.Position.X - pointer.PressedAt.X;
        SnapToIndex(
            Math.Abs(way) < swipeThreshold ? Nearest(_virtualScrollPos) : Nearest(_dragStartScrollPos) - Math.Sign(way)
        );
    }

    protected override bool Wheel(Vector2 notches)
    {
        const float TooLittle = 0.01f;
        // Down and to the right both lead on.
        float way = notches.Y != 0 ? -notches.Y : notches.X;
        if (_activeCards.Count < 2 || _dragging || Math.Abs(way) < TooLittle)
            return false;
        if (Math.Abs(way) >= 1)
            SnapToIndex(Nearest(_targetScrollPos) + (int)MathF.Round(way));
        else
        {
            // A touchpad sends many small parts of a notch, and each would turn a whole card.
            ScrollTo(_virtualScrollPos - Spacing * way);
            SnapToIndex(Nearest(_virtualScrollPos));
        }
        return true;
    }

    protected override void LateUpdate()
    {
        if (SkipCard is { } skip)
            ShowWayAsItFits(skip);
        if (WhenWide.IsWide(Game.Screens, wideRoom) != _isWide)
            ChangeWidth();
    }

    protected override void Enabled()
    {
        Input input = Game.Of<Input>();
        input.PointerDown += Point;
        input.PointerMoved += Point;
    }

    protected override void Disabled()
    {
        Input input = Game.Of<Input>();
        input.PointerDown -= Point;
        input.PointerMoved -= Point;
        Way.Stop();
    }

    void Point(int pointer, Vector2 place)
    {
        _pointedAt = place;
        if (_calledFrom is { } from && Vector2.Distance(from, place) > SamePlace)
            _calledFrom = null;
    }

    void ShowWayAsItFits(ChoiceCard skip)
    {
        // Words that the edge of the window would cut are hidden.
        float wordsEnd = skip.wayWords.Object.Need<Box>().AreaOnCanvas.Most.X;
        skip.wayWords.alpha = wordsEnd <= Game.Screens.Window.Most.X ? 1 : 0;
        Image wing = skip.way.Object.Need<Image>();
        wing.tint = wing.tint.WithAlpha(_isWide ? 1 : 1 - WayAtEdge);
    }

    /// <summary>Draws the row together or apart, without moving it on.</summary>
    void ChangeWidth()
    {
        float place = _virtualScrollPos / Spacing,
            target = _targetScrollPos / Spacing;
        _isWide = !_isWide;
        _snap?.Kill();
        (_virtualScrollPos, _targetScrollPos) = (place * Spacing, target * Spacing);
        if (_focusedCard is not null && !_dragging)
            SnapToIndex(Nearest(_targetScrollPos));
        UpdateCards();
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
        if (_dragging || _activeCards.Count < 2)
            return;
        // Whoever clicks again at once still means the card that he has called, though the next one has come to that
        // place. Later he leafs on, but not past all cards. Where nothing is chosen he leafs on, too.
        bool goesOn = SkipCard is null || card != SkipCard && Clock.IsRealOver(_calledAt + HasteSeconds);
        ChoiceCard meant = _calledFrom is null || goesOn ? card : _activeCards[Nearest(_targetScrollPos)];
        _calledAt = Clock.RealTime;
        if (meant == _focusedCard)
        {
            OnChoiceSelected?.Invoke(meant.Data);
            NodWith(meant);
            return;
        }
        SnapToIndex(meant.CardIndex);
        _calledFrom = _pointedAt;
    }

    /// <summary>The card in front has heard the press, although it takes a button to choose it.</summary>
    void NodWith(ChoiceCard card)
    {
        if (_snap is { HasEnded: false })
            return;
        Sfx.PlayUI(SfxId.UI_KarmaCardFocus);
        _snap = card.Swell(Nod, NodSeconds, focusedScale).InRealTime();
    }

    void LeanOver(int by)
    {
        _hasLeaned = true;
        _snap = Game
            .Tweens.Run(this, LeanSeconds, part =>
                ScrollTo(_targetScrollPos - by * Lean * Spacing * MathF.Sin(part * MathF.PI))
            )
            .With(Ease.Linear)
            .InRealTime();
    }

    int Nearest(float scroll) => (int)MathF.Round(-scroll / Spacing);

    void SnapToIndex(int index)
    {
        _targetScrollPos = -Spacing * Math.Clamp(index, 0, _activeCards.Count - 1);
        _calledFrom = null;
        _hasLeaned = false;
        _snap?.Kill();
        float from = _virtualScrollPos,
            to = _targetScrollPos;
        _snap = Game
            .Tweens.Run(this, transitionDuration, part => ScrollTo(float.Lerp(from, to, part)))
            .With(transitionCurve)
            .InRealTime();
    }

    void ScrollTo(float scroll)
    {
        _virtualScrollPos = Math.Clamp(scroll, Spacing * (1 - _activeCards.Count), 0);
        SetFocusedIndex(Nearest(_virtualScrollPos), playSound: true);
        UpdateCards();
    }

    void SetFocusedIndex(int index, bool playSound)
    {
        ChoiceCard card = _activeCards[index];
        if (card == _focusedCard)
            return;
        if (_focusedCard is not null && playSound)
            Sfx.PlayUI(SfxId.UI_KarmaCardFocus);
        _focusedCard = card;
        OnChoiceFocused?.Invoke(card.Data);
    }
}

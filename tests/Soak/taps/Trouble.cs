using System.Collections;
using Engine;
using OutGame.IAP;

/// <summary>
/// Disturbs the way home into the camp: listeners fail, steps of the arrival are late, and popups and covers come at
/// the wrong moment.
/// </summary>
sealed class Trouble
{
    const string Mark = "on purpose";

    readonly GameDriver _driver;
    readonly Random _chance;
    bool _isOn;
    double _coverEnds;

    public Trouble(GameDriver driver, Random chance)
    {
        _driver = driver;
        _chance = chance;
        var arrival = new TroubledArrival(this, chance);
        driver.Game.Add<ICampOffers>(arrival);
        driver.Game.Add<IDailyGifts>(arrival);
        driver.Game.Add<INoticeBoard>(arrival);
        EventManager events = driver.Find<EventManager>();
        events.OnRoomEnter += _ => MayFail();
        events.OnRoomStart += _ => MayFail();
        events.OnPlayerSpawned += _ => MayFail();
    }

    /// <summary>How often something was disturbed.</summary>
    public int Made { get; private set; }

    public static bool IsOnPurpose(string error) => error.Contains(Mark, StringComparison.Ordinal);

    public void Begin() => _isOn = true;

    public void End() => _isOn = false;

    /// <summary>Now and then disturbs the game. Called between its steps.</summary>
    public void Step()
    {
        TransitionCanvasManager covers = _driver.Find<TransitionCanvasManager>();
        if (_coverEnds > 0 && _driver.Game.Clock.IsRealOver(_coverEnds))
        {
            _coverEnds = 0;
            if (covers.IsCovered)
                covers.Uncover(TransitionType.Fade);
        }
        if (!_isOn || _chance.Next(400) > 0)
            return;
        switch (_chance.Next(4))
        {
            case 0:
                CampArrivalFlowManager.Step[] steps = Enum.GetValues<CampArrivalFlowManager.Step>();
                _driver.Find<CampArrivalFlowManager>().Enqueue(steps[_chance.Next(steps.Length)], Co_Late);
                break;
            case 1:
                _driver.Find<PopupCanvasManager>().OpenRewardPopup([new(ItemIDType.StarGem, 1)]);
                break;
            case 2:
                Popups.Get<GiveUpPopup>().Open(null, null);
                break;
            case 3 when _coverEnds <= 0 && !covers.IsCovered:
                // Something else covers the screen, as a lost connection does.
                covers.Cover(TransitionType.Fade);
                _coverEnds = _driver.Game.Clock.RealTime + _chance.NextDouble() * 2;
                break;
            default:
                return;
        }
        Made++;
    }

    /// <summary>Now and then throws an error that the game has to live with.</summary>
    public void MayFail()
    {
        if (!_isOn || _chance.Next(6) > 0)
            return;
        Made++;
        throw new InvalidOperationException(Mark);
    }

    /// <summary>Takes a few seconds, and may fail before and after them.</summary>
    public IEnumerator Co_Late()
    {
        MayFail();
        yield return Wait.RealSeconds((float)_chance.NextDouble() * 2);
        MayFail();
    }

    /// <inheritdoc cref="Co_Late"/>
    public async Task LateAsync()
    {
        MayFail();
        await Task.Delay(TimeSpan.FromSeconds(_chance.NextDouble() * 3), _driver.Game.Clock);
        MayFail();
    }
}

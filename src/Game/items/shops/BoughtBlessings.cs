using System.Collections;
using Engine;

/// <summary>
/// Hands over the blessings that a hero has bought. The player lays one on his board, or refuses it, before he gets the
/// next.
/// </summary>
sealed class BoughtBlessings(ShopPopupController shop)
{
    Routine? _handing;

    static bool CanHandOver =>
        GameManager.Instance.IsRoomSeen && GameManager.Instance.CurrentState == GameManager.GameState.InRun;

    /// <summary>Begins with the blessings that the shop owes now, unless that is under way.</summary>
    public void HandOver()
    {
        bool isUnderWay = _handing is { HasEnded: false };
        if (!isUnderWay && shop.Stock is { IsOwing: true })
            _handing = shop.Run(Co_HandOver());
    }

    /// <summary>The stock is read anew each time, since the hero may have entered another room.</summary>
    IEnumerator Co_HandOver()
    {
        while (shop.Stock is { } stock && stock.Places.Find(place => place.IsOwed) is { blessing: { } blessing } place)
        {
            if (!CanHandOver || GameManager.Instance.ActivePlayer is not { CurrentHp: > 0 } hero)
            {
                yield return null;
                continue;
            }
            bool hasEnded = false;
            PopupCanvasManager.Instance.blessBingoPopupController.Give(
                hero,
                blessing,
                laid: () =>
                {
                    place.blessing = null;
                    stock.Keep();
                },
                ended: _ => hasEnded = true
            );
            while (!hasEnded)
                yield return null;
        }
    }
}

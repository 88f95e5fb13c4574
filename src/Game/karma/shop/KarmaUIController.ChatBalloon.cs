using Engine;

public sealed partial class KarmaUIController
{
    /// <summary>What Hazel says.</summary>
    public sealed class ChatBalloon : Component
    {
        public required Text title,
            chat;

        /// <summary>Said while nothing is chosen.</summary>
        public required TextRecord greeting,
            greetingName;

        /// <summary>Said while there is nothing but one gift.</summary>
        public required TextRecord gift,
            giftName;

        /// <summary>Said when the player can't pay for anything that is left.</summary>
        public required TextRecord farewell,
            farewellName;

        /// <summary>Said when the player can't pay for what he wants.</summary>
        public required TextRecord tooDear,
            tooDearName;

        public void Refuse() => Say(tooDearName, tooDear);

        public void Say(KarmaOffer offer) =>
            Say(offer.Entry.localizedShopName, offer.Entry.localizedShopDescription, offer.Amount);

        /// <param name="canPay">The player can pay for anything that lies there.</param>
        public void Greet(bool canPay)
        {
            if (!canPay)
                Say(farewellName, farewell);
            else if (KarmaCounter.IsGift)
                Say(giftName, gift);
            else
                Say(greetingName, greeting);
        }

        void Say(TextRecord? name, TextRecord? words, int? amount = null)
        {
            title.Show(name?.Name ?? "", amount);
            chat.Show(words?.Name ?? "", amount);
        }
    }
}

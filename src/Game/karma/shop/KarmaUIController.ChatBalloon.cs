using Engine;

public sealed partial class KarmaUIController
{
    /// <summary>What Hazel says.</summary>
    public sealed class ChatBalloon : Component
    {
        public required Text title,
            chat;

        public required PersonTalk talk;
        public required TextRecord ownName;

        /// <summary>Said while there is nothing but one gift.</summary>
        public required TextRecord gift,
            giftName;

        /// <summary>
        /// Said once the gift is taken. The player may have brought karma, of which she then says nothing.
        /// </summary>
        public required TextRecord giftTaken;

        /// <summary>Stands above what she says when the player can't pay for anything that is left.</summary>
        public required TextRecord farewellName;

        /// <summary>Stands above what she says when the player can't pay for what he wants.</summary>
        public required TextRecord tooDearName;

        Talker Hazel => field ??= new(talk);

        /// <param name="canPay">The player can pay for anything that lies there.</param>
        public void Greet(bool canPay)
        {
            if (KarmaCounter.IsGift)
                GoOn(canPay);
            else
                Say(ownName, Hazel.Greet());
        }

        /// <summary>Nothing is chosen any more.</summary>
        /// <param name="canPay">The player can pay for anything that lies there.</param>
        public void GoOn(bool canPay)
        {
            if (KarmaCounter.IsGift && !canPay)
                Say(farewellName, giftTaken);
            else if (!canPay)
                Say(farewellName, Hazel.Say(talk.farewells));
            else if (KarmaCounter.IsGift)
                Say(giftName, gift);
            else
                Say(ownName, Hazel.Say(talk.browsing));
        }

        public void Refuse() => Say(tooDearName, Hazel.Say(talk.refusals));

        public void Say(KarmaOffer offer) =>
            Say(offer.Entry.localizedShopName, offer.Entry.localizedShopDescription, offer.Amount);

        void Say(TextRecord name, Func<string> words)
        {
            title.Show(name.Name);
            chat.WriteBy(words);
        }

        void Say(TextRecord? name, TextRecord? words, int? amount = null)
        {
            title.Show(name?.Name ?? "", amount);
            chat.Show(words?.Name ?? "", amount);
        }
    }
}

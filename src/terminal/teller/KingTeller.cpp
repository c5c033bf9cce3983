/*
 * Tells a declaration of the King as one paragraph: his own words in quotation marks first, then
 * the rule they bring, with a word on who chose it.
 */
#include "terminal/teller/KingTeller.h"

#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclaration.h"
#include "engine/king/KingsDeclarationInfo.h"

namespace Veskaran::QuorvelEngine {

using Common::Format;

KingTeller::KingTeller(Telling& telling) : Teller(telling) {
    _messages.Add<KingsDeclaration::Message::Declare>(this, &KingTeller::OnDeclare);
}

void KingTeller::OnDeclare(KingsDeclaration* declaration) {
    const King* king = BaseGame::Instance()->King();
    const KingsDeclarationInfo& info = *declaration->ChosenDeclaration();
    Story().Quotes(king, Format("\"{0}\"", TextFor(info.DeclarationMessageId)));
    std::string rule = TextFor(info.ActionTextId);
    // Without a chooser the rule stands alone. The wordings begin with a blank because they are
    // appended to the rule as a sentence of their own.
    if (const Player* chooser = declaration->KingsDecChooser())
        rule += Format(Story().Pick({" {0} advised him.", " {0} had his ear.", " It was {0}'s idea."}),
                       NameFor(chooser->Creature()));
    Story().Tells(king, rule);
    Story().EndParagraph();
}

}  // namespace Veskaran::QuorvelEngine

using System.Text.Json.Nodes;
using Common;
using static Backend.Tests.Host;

namespace Backend.Tests;

public class Packets
{
    const string Work = "{'list':[{'id':7},{'id':8}]}", Guests = "{'items':[{'id':7},{'id':8},{'id':9}]}";

    static JsonObject Object(string json) => JsonNode.Parse(Json(json))!.AsObject();

    [Theory]
    [InlineData("{'a':1}", "'Type':1,'Data':{'b':9223372036854775807}", "{'b':9223372036854775807}")]
    [InlineData("{'a':1}", "'Type':2,'Data':{'Property':'instance_id','Value':1207}", "{'a':1,'instance_id':1207}")]
    [InlineData("{'events':[1]}", "'Type':2,'Hash':1,'Data':{'Property':'events','Value':[]}", "{'events':[]}")]
    [InlineData(Work, "'Type':3,'Hash':8,'Data':{'Operator':'update','Property':'list','Index':0,'Value':{'id':8,'n':1}}",
        "{'list':[{'id':7},{'id':8,'n':1}]}")]
    [InlineData(Work, "'Type':3,'Hash':9,'Data':{'Operator':'update','Property':'list','Index':1,'Value':{'id':9}}",
        "{'list':[{'id':7},{'id':8},{'id':9}]}")]
    [InlineData(Work, "'Type':3,'Hash':7,'Data':{'Operator':'remove','Property':'list','Index':1}", "{'list':[{'id':8}]}")]
    [InlineData(Work, "'Type':3,'Hash':5,'Data':{'Operator':'remove','Property':'list','Index':0}", Work)]
    [InlineData(Guests, "'Type':3,'Data':{'Operator':'remove','Property':'items','Index':0}", "{'items':[{'id':8},{'id':9}]}")]
    [InlineData(Guests, "'Type':3,'Data':{'Operator':'remove','Property':'items','Index':3}", Guests)]
    [InlineData("{}", "'Type':3,'Data':{'Property':'enter','Value':true}", "{'enter':true}")]
    [InlineData("{}", "'Type':30,'Data':[{'Property':'instance_id','Value':7},{'Operator':'update','Property':'items','Index':0,'Value':{'id':7}}]",
        "{'instance_id':7,'items':[{'id':7}]}")]
    [InlineData("{}", "'Type':4,'Data':{'Operator':'update','Property':'data','Index':54001,'Value':[3,4]}", "{'data':{'54001':[3,4]}}")]
    [InlineData("{'data':{'1':{}}}",
        "'Type':40,'Data':[{'Operator':'update','Property':'data','Index':'2','Value':{'n':0}},{'Operator':'remove','Property':'data','Index':1}]",
        "{'data':{'2':{'n':0}}}")]
    public void Each_form_changes_the_part_once_however_often_it_comes(string before, string packet, string after)
    {
        // So many have come before that the oldest has to be forgotten.
        var (part, seen) = (Object(before), Enumerable.Repeat("", ChangePackets.Remembered).ToList());
        for (int i = 0; i < 2; i++)
        {
            ChangePackets.Apply(part, Object($"{{'Time':63871200000000,{packet}}}"), seen);
            Same(after, part);
        }
    }

    [Theory]
    [InlineData("{'Type':5,'Data':{}}")]
    [InlineData("{'Type':1,'Data':[]}")]
    [InlineData("{'Type':2,'Data':{'Value':1}}")]
    [InlineData("{'Type':3,'Data':{'Operator':'remove','Property':'items','Index':'first'}}")]
    [InlineData("{'Type':30,'Data':[{'Operator':'remove','Property':'items','Index':0},{'Operator':'update','Property':'items','Index':0}]}")]
    public void A_packet_of_no_known_form_changes_nothing(string packet)
    {
        var part = Object(Guests);
        Assert.Throws<FormatException>(() => ChangePackets.Apply(part, Object(packet), []));
        Same(Guests, part);
    }

    [Fact]
    public void A_removal_behind_a_whole_part_is_applied_again_with_it()
    {
        var (part, seen) = (new JsonObject(), new List<string>());
        string[] batch = [$"{{'Time':1,'Type':1,'Data':{Guests}}}", "{'Time':2,'Type':3,'Data':{'Operator':'remove','Property':'items','Index':1}}"];
        foreach (var packet in batch.Concat(batch)) ChangePackets.Apply(part, Object(packet), seen);
        Same("{'items':[{'id':7},{'id':9}]}", part);
    }
}
